/*
 * Tracks the unread answers and the push token. A refresh only asks the SDK; the count comes back
 * through EventsListener, which moves the callback to the main thread, to HandleSdkEvent and
 * SetUnreadMessageCount, which raises UnreadMessageCountChanged. Regained focus, a Helpshift push,
 * a new agent message or the end of a session starts a refresh. HookFcmAsync subscribes to
 * Firebase messaging once SDKManager exists, and OnQuit unsubscribes.
 */
using System.Globalization;

namespace DorvoBrumo.Support;

/// <summary>Keeps count of the answers that the player hasn't read, and lets the SDK reach the device by push messages.</summary>
public sealed partial class HelpshiftService
{
    FirebaseMessagingWrapper? m_messaging;
    /// <summary>
    /// The last token that the SDK took without throwing; compared with new ones so that the same
    /// token isn't registered twice.
    /// </summary>
    string m_registeredPushToken = "";

    public event Action<int>? UnreadMessageCountChanged;

    public int UnreadMessageCount { get; private set; }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (hasFocus) RefreshUnreadMessageCount(fetchFromServer: true);
    }

    public override void OnQuit()
    {
        base.OnQuit();
        // Null if the app quits before HookFcmAsync has subscribed.
        if (m_messaging == null) return;
        m_messaging.TokenReceived -= RegisterPushToken;
        m_messaging.MessageReceived -= OnFcmMessage;
        m_messaging = null;
    }

    public void RefreshUnreadMessageCount(bool fetchFromServer)
    {
        if (IsInstalled) Guard(() => Sdk!.RequestUnreadMessageCount(fetchFromServer));
    }

    /// <summary>
    /// Gives the fallback if the data, the key or the value is missing or can't be converted: "3"
    /// gives 3, "abc" the fallback.
    /// </summary>
    static int ReadInt(IReadOnlyDictionary<string, object?>? data, string key, int fallback)
    {
        if (data?.GetValueOrDefault(key) is not { } value) return fallback;
        try { return Convert.ToInt32(value, CultureInfo.InvariantCulture); }
        catch (Exception exception) when (exception is FormatException or InvalidCastException or OverflowException)
        {
            return fallback;
        }
    }

    void HandleSdkEvent(string eventName, IReadOnlyDictionary<string, object?>? eventData)
    {
        // The present count is the fallback, so an event without a readable count changes nothing.
        if (eventName == "receivedUnreadMessageCount") SetUnreadMessageCount(ReadInt(eventData, "count", UnreadMessageCount));
        else if (eventName is "agentMessageReceived" or "helpshiftSessionEnded") RefreshUnreadMessageCount(fetchFromServer: true);
    }

    void SetUnreadMessageCount(int count)
    {
        // A negative count becomes 0, and an unchanged one ends here without raising the event.
        count = Math.Max(0, count);
        if (count == UnreadMessageCount) return;
        UnreadMessageCount = count;
        Log.Message($"[HelpshiftService] Helpshift unread messages: {count}");
        Guard(() => UnreadMessageCountChanged?.Invoke(count));
    }

    async Promise HookFcmAsync()
    {
        while (!SDKManager.HasInstance && !AppIsQuitting) await Promise.Yield();
        // Quitting also ends the wait above, possibly with no SDKManager instance to subscribe to.
        if (AppIsQuitting) return;
        m_messaging = SDKManager.Instance.Firebase.Messaging;
        m_messaging.TokenReceived += RegisterPushToken;
        m_messaging.MessageReceived += OnFcmMessage;
        // A token received before the subscription raises no event here, so the present one is
        // passed on by hand; null or blank is ignored.
        RegisterPushToken(m_messaging.FCMToken);
    }

    void RegisterPushToken(string? token) => Guard(() =>
    {
        if (token?.Trim() is not { Length: > 0 } trimmed || trimmed == m_registeredPushToken) return;
        Sdk!.RegisterPushToken(trimmed);
        // Stored after the call: if the SDK throws, the token isn't remembered and can be tried
        // again.
        m_registeredPushToken = trimmed;
        Log.Message("[HelpshiftService] Helpshift FCM push token registered.");
    });

    void OnFcmMessage(FirebaseMessage message)
    {
        if (message.Data.GetValueOrDefault("origin") == "helpshift") RefreshUnreadMessageCount(fetchFromServer: true);
    }

    /// <summary>Forwards the SDK's callbacks to the main thread.</summary>
    sealed class EventsListener(HelpshiftService service) : IHelpshiftEventsListener
    {
        public void HandleHelpshiftEvent(string eventName, IReadOnlyDictionary<string, object?>? eventData) =>
            ThreadUtility.RunOnMainThread(() => service.HandleSdkEvent(eventName, eventData));

        public void AuthenticationFailedForUser(string reason) => ThreadUtility.RunOnMainThread(() => Log.Warning(
            $"[HelpshiftService] Helpshift user authentication failed: {reason} (identity verification enabled on the dashboard "
                + "without a token?)."));
    }
}
