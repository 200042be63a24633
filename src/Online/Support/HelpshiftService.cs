using System.Globalization;
using DorvoBrumo.Backend;

namespace DorvoBrumo.Support;

/// <summary>
/// The conversation with support inside the game. A machine without the support SDK ships no asset of this service, and the
/// settings offer the ticket form instead.
/// </summary>
public sealed class HelpshiftService : Service<HelpshiftService>
{
    const int MaxUserIdLength = 750;
    const int MaxUserNameLength = 255;

    [Authored] bool m_enableInAppNotification = true;
    [Authored] bool m_enableLogging;

    FirebaseMessagingWrapper? m_messaging;
    string m_registeredPushToken = "";

    public event Action<int>? UnreadMessageCountChanged;

    /// <summary>Set by the program before the services start.</summary>
    public static IHelpshift? Sdk { get; set; }

    [Authored] public string DomainName { get; set; } = "";

    [Authored] public string AndroidPlatformId { get; set; } = "";

    [Authored] public string IosPlatformId { get; set; } = "";

    public string PlatformId => ApplicationUtility.IsIOS ? IosPlatformId : AndroidPlatformId;

    public bool IsConfigured => !string.IsNullOrWhiteSpace(DomainName) && !string.IsNullOrWhiteSpace(PlatformId);

    public bool IsInstalled { get; private set; }

    /// <summary>The user id that the SDK last accepted; empty while the player is anonymous there.</summary>
    public string LoggedInUserId { get; private set; } = "";

    public string LoggedInUserName { get; private set; } = "";

    public int UnreadMessageCount { get; private set; }

    [Authored] public string TicketTopic { get; set; } = BugReportUtility.UserTopic;

    [Authored] public string TicketMessage { get; set; } = "Helpshift conversation opened from Settings";

    /// <summary>How long the player is kept waiting for the report.</summary>
    [Authored] public float BackendTimeoutSeconds { get; set; } = 5;

    /// <summary>The custom field of the conversation that gets the link to the logs; blank for none.</summary>
    [Authored] public string LogsZipUrlFieldKey { get; set; } = "logs_zip_url";

    [Authored] public string TicketIdFieldKey { get; set; } = "support_ticket_id";

    public bool IsContactingSupport { get; private set; }

    public override void OnCreate()
    {
        base.OnCreate();
        if (IsConfigured) Log.Guard(Install);
        else Log.Error("[HelpshiftService] Not installed: the domain name or this platform's ID is empty on "
            + "HelpshiftService.asset (paste both from the dashboard).");
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (hasFocus) RefreshUnreadMessageCount(fetchFromServer: true);
    }

    public override void OnQuit()
    {
        base.OnQuit();
        if (m_messaging == null) return;
        m_messaging.TokenReceived -= RegisterPushToken;
        m_messaging.MessageReceived -= OnFcmMessage;
        m_messaging = null;
    }

    public void ShowConversation(IReadOnlyDictionary<string, object>? config = null) =>
        Show(nameof(ShowConversation), () => Sdk!.ShowConversation(config));

    public void ShowFAQs(IReadOnlyDictionary<string, object>? config = null) => Show(nameof(ShowFAQs), () => Sdk!.ShowFAQs(config));

    /// <summary>
    /// Shows the conversation if an answer is waiting there, else the FAQ, with the logs attached: the agent sees them from the
    /// first message on. Never fails.
    /// </summary>
    public async Promise<HelpshiftContactResult> ContactSupportAsync()
    {
        if (!EnsureInstalled(nameof(ContactSupportAsync))) return HelpshiftContactResult.NotInstalled;
        if (IsContactingSupport)
        {
            Log.Warning("[HelpshiftService] ContactSupportAsync ignored: already in progress.");
            return HelpshiftContactResult.Busy;
        }

        IsContactingSupport = true;
        try
        {
            RefreshUnreadMessageCount(fetchFromServer: true);
            var (result, ticket) = await UploadLogsAsync();
            if (ticket != null) Open(BuildConversationConfig(ticket));
            return result;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return HelpshiftContactResult.BackendFailed;
        }
        finally
        {
            IsContactingSupport = false;
        }
    }

    public void RefreshUnreadMessageCount(bool fetchFromServer)
    {
        if (IsInstalled) Log.Guard(() => Sdk!.RequestUnreadMessageCount(fetchFromServer));
    }

    void Install()
    {
        var sdk = Sdk ?? throw new PlatformNotSupportedException("This machine has no support kit.");
        sdk.Install(PlatformId.Trim(), DomainName.Trim(), new Dictionary<string, object>
        {
            ["enableLogging"] = m_enableLogging || ApplicationEnvironment.GetEnvironment() == BackendEnvironment.Development,
            ["enableInAppNotification"] = m_enableInAppNotification,
        });
        IsInstalled = true;
        Log.Message($"[HelpshiftService] Installed Helpshift SDK X {sdk.Version} for {DomainName.Trim()}.");
        sdk.SetEventsListener(new EventsListener(this));
        Log.Guard(EnsureUserLoggedIn);
        RefreshUnreadMessageCount(fetchFromServer: true);
        HookFcmAsync().Forget();
    }

    bool EnsureInstalled(string api)
    {
        if (!IsInstalled)
            Log.Warning("[HelpshiftService] " + api + " ignored: the Helpshift SDK is not installed (asset tokens empty or a "
                + "failed install).");
        return IsInstalled;
    }

    void Show(string api, Action show)
    {
        if (!EnsureInstalled(api)) return;
        Log.Guard(EnsureUserLoggedIn);
        Log.Guard(show);
    }

    void EnsureUserLoggedIn()
    {
        if (ReadFirebaseUserId() is not { } userId) return;
        string name = ReadPlayerName();
        if (userId == LoggedInUserId && name == LoggedInUserName) return;
        var user = new Dictionary<string, string> { ["userId"] = userId };
        if (name.Length > 0) user["userName"] = name;
        if (!Sdk!.Login(user))
        {
            Log.Warning($"[HelpshiftService] Helpshift rejected Login for user id '{userId}' "
                + "(identity verification enabled on the dashboard without a token?). Player stays anonymous.");
            return;
        }

        (LoggedInUserId, LoggedInUserName) = (userId, name);
        Log.Message($"[HelpshiftService] Helpshift user logged in: {userId}{(name.Length > 0 ? $" ({name})" : "")}");
    }

    /// <summary>Null if there is no id that the SDK would accept.</summary>
    string? ReadFirebaseUserId()
    {
        string id = BackendService.StoredPlayerId.Trim();
        if (id.Length <= MaxUserIdLength && !id.Contains('@')) return id.Length > 0 ? id : null;
        Log.Warning($"[HelpshiftService] Firebase user id '{id}' is not a valid Helpshift user id (max {MaxUserIdLength} chars, "
            + "not an e-mail); player stays anonymous.");
        return null;
    }

    static string ReadPlayerName()
    {
        string name = PlayerProfile.Name.Trim();
        return name[..Math.Min(name.Length, MaxUserNameLength)];
    }

    void HandleSdkEvent(string eventName, IReadOnlyDictionary<string, object?>? eventData)
    {
        if (eventName == "receivedUnreadMessageCount") SetUnreadMessageCount(ReadInt(eventData, "count", UnreadMessageCount));
        else if (eventName is "agentMessageReceived" or "helpshiftSessionEnded") RefreshUnreadMessageCount(fetchFromServer: true);
    }

    void SetUnreadMessageCount(int count)
    {
        count = Math.Max(0, count);
        if (count == UnreadMessageCount) return;
        UnreadMessageCount = count;
        Log.Message($"[HelpshiftService] Helpshift unread messages: {count}");
        Log.Guard(() => UnreadMessageCountChanged?.Invoke(count));
    }

    static int ReadInt(IReadOnlyDictionary<string, object?>? data, string key, int fallback)
    {
        if (data?.GetValueOrDefault(key) is not { } value) return fallback;
        try { return Convert.ToInt32(value, CultureInfo.InvariantCulture); }
        catch (Exception exception) when (exception is FormatException or InvalidCastException or OverflowException)
        {
            return fallback;
        }
    }

    async Promise HookFcmAsync()
    {
        while (!SDKManager.HasInstance && !AppIsQuitting) await Promise.Yield();
        if (AppIsQuitting) return;
        m_messaging = SDKManager.Instance.Firebase.Messaging;
        m_messaging.TokenReceived += RegisterPushToken;
        m_messaging.MessageReceived += OnFcmMessage;
        RegisterPushToken(m_messaging.FCMToken);
    }

    void RegisterPushToken(string? token) => Log.Guard(() =>
    {
        if (token?.Trim() is not { Length: > 0 } trimmed || trimmed == m_registeredPushToken) return;
        Sdk!.RegisterPushToken(trimmed);
        m_registeredPushToken = trimmed;
        Log.Message("[HelpshiftService] Helpshift FCM push token registered.");
    });

    void OnFcmMessage(FirebaseMessage message)
    {
        if (message.Data.GetValueOrDefault("origin") == "helpshift") RefreshUnreadMessageCount(fetchFromServer: true);
    }

    async Promise<(HelpshiftContactResult, BugReportTicket?)> UploadLogsAsync()
    {
        BugReportTicket? ticket = null;
        bool? isSent = null;
        using var cancellation = new CancellationTokenSource();
        SendAsync(cancellation.Token).Forget();
        if (!await BackendClock.WaitUntilAsync(() => isSent != null, BackendTimeoutSeconds))
        {
            cancellation.Cancel();
            Log.Warning(
                $"[HelpshiftService] Backend logs call exceeded {BackendTimeoutSeconds:0.#}s; cancelled — Helpshift not opened.");
            return (HelpshiftContactResult.BackendTimeout, null);
        }

        if (isSent != true || ticket == null)
        {
            Log.Warning("[HelpshiftService] Backend logs call failed — Helpshift not opened.");
            return (HelpshiftContactResult.BackendFailed, null);
        }

        if (ticket.LogsUrl.Length == 0)
            Log.Warning($"[HelpshiftService] Support ticket '{ticket.TicketId}' has no logs link (backend downloadUrl missing); "
                + "attaching the ticket id only.");
        return (HelpshiftContactResult.Opened, ticket);

        async Promise SendAsync(CancellationToken token) => isSent = await BugReportUtility.SendAsync(
            TicketTopic, TicketMessage, onTicketCreated: created => ticket = created, cancellationToken: token, helpshift: true);
    }

    void Open(Dictionary<string, object>? config)
    {
        if (UnreadMessageCount == 0)
        {
            ShowFAQs(config);
            return;
        }

        Log.Message($"[HelpshiftService] Opening the Helpshift chat: {UnreadMessageCount} unread agent message(s).");
        ShowConversation(config);
    }

    Dictionary<string, object>? BuildConversationConfig(BugReportTicket ticket)
    {
        var fields = new Dictionary<string, object>();
        AddField(TicketIdFieldKey, "singleline", ticket.TicketId);
        AddField(LogsZipUrlFieldKey, "multiline", ticket.LogsUrl);
        return fields.Count > 0 ? new() { ["cifs"] = fields } : null;

        void AddField(string key, string type, string value)
        {
            if (value.Length > 0 && !string.IsNullOrWhiteSpace(key))
                fields[key.Trim()] = new Dictionary<string, string> { ["type"] = type, ["value"] = value };
        }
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

/// <summary>How an attempt to open the conversation with support ended.</summary>
public enum HelpshiftContactResult
{
    Opened,
    NotInstalled,
    Busy,
    BackendTimeout,
    BackendFailed,
}

/// <summary>The support SDK, as far as the game uses it.</summary>
public interface IHelpshift
{
    string Version { get; }

    void Install(string platformId, string domainName, IReadOnlyDictionary<string, object> config);

    void SetEventsListener(IHelpshiftEventsListener listener);

    /// <summary>Whether the SDK has accepted the user.</summary>
    bool Login(IReadOnlyDictionary<string, string> user);

    /// <summary>The count comes later, as an event.</summary>
    void RequestUnreadMessageCount(bool fetchFromServer);

    void ShowConversation(IReadOnlyDictionary<string, object>? config);

    void ShowFAQs(IReadOnlyDictionary<string, object>? config);

    void RegisterPushToken(string token);
}
