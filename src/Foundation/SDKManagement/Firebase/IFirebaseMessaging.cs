namespace Foundation;

/// <summary>Push messages. The events may come on any thread.</summary>
public interface IFirebaseMessaging
{
    event Action<string>? TokenReceived;

    event Action<FirebaseMessage>? MessageReceived;

    /// <summary>Asks the player, unless they have answered before, and registers the device.</summary>
    Task RequestPermission();
}
