/*
 * Passes push tokens and messages from Firebase to the game's listeners. Initialize watches the
 * Config key of the phone's own token; a change there calls RequestPermission, which subscribes to
 * the Firebase events once and then asks the player. A received token is stored in Config before
 * TokenReceived is raised, so listeners can already read it from FCMToken.
 */
using Engine.Objects;

namespace Foundation;

/// <summary>
/// Push messages, and the token by which the server reaches this device. Neither is logged, since players send the log to
/// support.
/// </summary>
public sealed class FirebaseMessagingWrapper
{
    const string TokenKey = "fcm_token";

    /// <summary>Where the phone's own token comes in.</summary>
    static string DeviceTokenKey => ApplicationUtility.IsIOS ? "ios_remote_device_token" : "android_remote_device_token";

    bool m_isListening;

    public event Action<string>? TokenReceived;

    public event Action<FirebaseMessage>? MessageReceived;

    public string? FCMToken => Config.Get<string>(TokenKey);

    public void Initialize() => Config.AddListener<string>(DeviceTokenKey, (_, _) => RequestPermission());

    /// <summary>Does nothing where there are no push messages.</summary>
    public void RequestPermission()
    {
        if (OutsideServices.Firebase is not { } firebase) return;
        // RequestPermission can run again whenever the device token changes; without this flag
        // each run would add another pair of handlers, and one message would be reported several
        // times.
        if (!m_isListening)
        {
            // Firebase may raise both events on any thread, while the handlers write Config and
            // call game listeners.
            firebase.Messaging.TokenReceived += token => ThreadUtility.RunOnMainThread(() => OnTokenReceived(token));
            firebase.Messaging.MessageReceived += message => ThreadUtility.RunOnMainThread(() => OnMessageReceived(message));
            m_isListening = true;
        }

        AskPlayer(firebase.Messaging).Forget();
    }

    static async Promise AskPlayer(IFirebaseMessaging messaging)
    {
        // The caller forgets this promise, so a failure is logged here. Cancellation is let
        // through without this log entry.
        try { await messaging.RequestPermission(); }
        catch (Exception exception) when (exception.GetBaseException() is not OperationCanceledException)
        {
            Log.Exception(new InvalidOperationException("Failed to request permission", exception));
        }
    }

    void OnTokenReceived(string token)
    {
        Log.Message($"FCM Token: {token.Length} characters");
        if (string.IsNullOrWhiteSpace(token))
        {
            Log.Warning("FCM Token is null or empty");
            return;
        }

        Config.Set(TokenKey, token);
        Config.Set("push_token", token);
        Listeners.Notify(TokenReceived, token);
    }

    void OnMessageReceived(FirebaseMessage message)
    {
        Log.Message($"FCM message: {message.Data.Count} values");
        Listeners.Notify(MessageReceived, message);
    }
}

public sealed record FirebaseMessage(IReadOnlyDictionary<string, string> Data);
