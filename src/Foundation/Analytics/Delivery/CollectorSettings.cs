namespace Foundation;

/// <summary>Where analytics events go. Without an address nothing is written or sent.</summary>
public sealed record CollectorSettings(string Address, string SharedSecret)
{
    /// <summary>Requests carry the player's login and the shared secret, so they must not be readable on their way.</summary>
    public bool IsSafe => WebAddress.IsSafe(Address);
}
