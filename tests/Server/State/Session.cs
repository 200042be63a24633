namespace Server;

/// <summary>A login of one device to one account.</summary>
public sealed class Session
{
    public const int AccessSeconds = 3600;

    public required string Id { get; init; }

    public required string PlayerId { get; init; }

    public required string DeviceId { get; init; }

    public string RefreshToken { get; init; } = Guid.NewGuid().ToString("N");

    public string AccessToken { get; set; } = "";

    public DateTime AccessExpires { get; set; }

    public bool IsRevoked { get; set; }

    public List<string> Providers { get; init; } = [];

    /// <summary>Made by this session, and not yet acknowledged.</summary>
    public AccountSwitchDto? PendingSwitch { get; set; }

    /// <summary>An expired token is replaced; a valid one stays, since a connection attempt may be using it.</summary>
    public void Renew(DateTime now)
    {
        if (AccessExpires <= now) AccessToken = Guid.NewGuid().ToString("N");
        AccessExpires = now.AddSeconds(AccessSeconds);
    }
}
