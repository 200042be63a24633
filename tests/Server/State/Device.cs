namespace Server;

/// <summary>An install, and the account that its key opens.</summary>
public sealed class Device
{
    public string Key { get; init; } = Guid.NewGuid().ToString("N");

    public required string PlayerId { get; set; }

    /// <summary>True if the account existed before the device.</summary>
    public bool HasJoined { get; init; }
}
