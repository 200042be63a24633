namespace Foundation;

/// <summary>
/// The Firebase products that the game uses. All calls and events are on the main thread unless stated otherwise.
/// </summary>
public interface IFirebase
{
    IFirebaseAnalytics Analytics { get; }

    IFirebaseAuth Auth { get; }

    IFirebaseMessaging Messaging { get; }

    /// <summary>True once everything that the products need is there.</summary>
    Task<bool> CheckAndFixDependencies();

    Task<string> GetInstallationId();
}

public interface IFirebaseAnalytics
{
    void SetCollectionEnabled(bool isEnabled);

    void SetSessionTimeout(TimeSpan timeout);

    void SetUserId(string userId);

    void SetConsent(FirebaseConsent consent);

    /// <summary>The parameters are read before the call returns.</summary>
    void LogEvent(string name, IReadOnlyList<KeyValuePair<string, string>> parameters);
}

/// <summary>Keeps the device signed in.</summary>
public interface IFirebaseAuth
{
    /// <summary>Raised once when it is known who is signed in, then at each change.</summary>
    event Action? StateChanged;

    event Action? IdTokenChanged;

    FirebaseUser? CurrentUser { get; }

    Task SignInAnonymously();

    /// <param name="forceRefresh">Also when the present token is still good.</param>
    Task<string?> GetIdToken(FirebaseUser user, bool forceRefresh);

    void SignOut();
}
