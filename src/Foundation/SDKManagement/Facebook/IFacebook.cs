namespace Foundation;

/// <summary>The part of the Facebook SDK that the game uses. Main thread only.</summary>
public interface IFacebook
{
    bool IsLoggedIn { get; }

    /// <param name="onGameShown">Called with false while something of Facebook covers the game, and true afterwards.</param>
    Task Start(Action<bool> onGameShown);

    void ActivateApp();

    /// <summary>Whether advertisers may track this device.</summary>
    void SetTracking(bool isPermitted);

    Task RefreshAccessToken();

    /// <param name="permissions">What the game wants to know.</param>
    /// <param name="isLimited">Facebook learns nothing of what the player does in the game.</param>
    /// <param name="hashedNonce">Comes back within the token of a limited login.</param>
    Task<FacebookAnswer> LogIn(IReadOnlyList<string> permissions, bool isLimited, string hashedNonce);

    void LogOut();
}
