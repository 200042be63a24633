namespace Foundation;

/// <summary>
/// The products of Firebase that the game uses. All calls and events are those of the main thread unless they say otherwise.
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
