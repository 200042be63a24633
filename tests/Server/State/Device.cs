namespace Server;

/// <summary>An install, and the account that its key opens.</summary>
public sealed class Device
{
    public string Key { get; init; } = Guid.NewGuid().ToString("N");

    public required string PlayerId { get; set; }

    /// <summary>The account was there before the device.</summary>
    public bool HasJoined { get; init; }
}
