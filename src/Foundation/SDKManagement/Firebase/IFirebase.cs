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
