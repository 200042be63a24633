/*
 * Installs the Helpshift SDK, keeps its user in step with the player and opens its screens. Sdk
 * must be set before OnCreate, which runs Install if the domain and platform id are filled in;
 * that sets IsInstalled, logs the player in, requests the unread count and starts the push hook.
 * ShowConversation and ShowFAQs go through Show, which refuses without an install and logs in
 * again if the id or name has changed. SDK calls run inside Guard, so their exceptions end in the
 * log.
 */
using Core.UI;
using DorvoBrumo.Backend;
using Engine.Loop;

namespace DorvoBrumo.Support;

/// <summary>
/// The conversation with support inside the game. A machine without the support SDK ships no asset of this service, and the
/// settings offer the ticket form instead.
/// </summary>
public sealed partial class HelpshiftService : Service<HelpshiftService>
{
    /// <summary>
    /// An id over its limit is refused as a whole, whereas a name over its own is cut to fit.
    /// </summary>
    const int MaxUserIdLength = 750;
    const int MaxUserNameLength = 255;

    [Authored] bool m_enableInAppNotification = true;
    [Authored] bool m_enableLogging;

    /// <summary>
    /// Sdk is static and so outlives a single service instance; this registers its clearing with
    /// FreshStart.
    /// </summary>
    static HelpshiftService() => FreshStart.Add(static () => Sdk = null);

    /// <summary>Set by the program before the services start.</summary>
    public static IHelpshift? Sdk { get; set; }

    [Authored] public string DomainName { get; set; } = "";

    [Authored] public string AndroidPlatformId { get; set; } = "";

    [Authored] public string IosPlatformId { get; set; } = "";

    /// <summary>
    /// Platforms other than iOS use the Android id, so IsConfigured looks at the id of the running
    /// platform only.
    /// </summary>
    public string PlatformId => ApplicationUtility.IsIOS ? IosPlatformId : AndroidPlatformId;

    public bool IsConfigured => !string.IsNullOrWhiteSpace(DomainName) && !string.IsNullOrWhiteSpace(PlatformId);

    /// <summary>
    /// Set once the SDK's Install has returned without throwing. The code that uses Sdk! relies on
    /// it, directly or by running only after Install.
    /// </summary>
    public bool IsInstalled { get; private set; }

    /// <summary>The user id that the SDK last accepted; empty while the player is anonymous there.</summary>
    public string LoggedInUserId { get; private set; } = "";

    public string LoggedInUserName { get; private set; } = "";

    public override void OnCreate()
    {
        base.OnCreate();
        if (IsConfigured) Guard(Install);
        else Log.Error("[HelpshiftService] Not installed: the domain name or this platform's ID is empty on "
            + "HelpshiftService.asset (paste both from the dashboard).");
    }

    public void ShowConversation(IReadOnlyDictionary<string, object>? config = null) =>
        Show(nameof(ShowConversation), () => Sdk!.ShowConversation(config));

    public void ShowFAQs(IReadOnlyDictionary<string, object>? config = null) => Show(nameof(ShowFAQs), () => Sdk!.ShowFAQs(config));

    static string ReadPlayerName()
    {
        string name = PlayerProfile.Name.Trim();
        // Math.Min keeps the range valid: 300 characters are cut to the first 255, while a name of
        // 10 stays whole.
        return name[..Math.Min(name.Length, MaxUserNameLength)];
    }

    void Install()
    {
        // Thrown inside the Guard of OnCreate: a missing kit is logged, and IsInstalled stays
        // false.
        var sdk = Sdk ?? throw new PlatformNotSupportedException("This machine has no support kit.");
        sdk.Install(PlatformId.Trim(), DomainName.Trim(), new Dictionary<string, object>
        {
            ["enableLogging"] = m_enableLogging || ApplicationEnvironment.GetEnvironment() == BackendEnvironment.Development,
            ["enableInAppNotification"] = m_enableInAppNotification,
        });
        // Must come before the refresh below, which does nothing while this is false.
        IsInstalled = true;
        Log.Message($"[HelpshiftService] Installed Helpshift SDK X {sdk.Version} for {DomainName.Trim()}.");
        sdk.SetEventsListener(new EventsListener(this));
        // Has a Guard of its own, so that a login that throws doesn't skip the unread count and
        // the push hook.
        Guard(EnsureUserLoggedIn);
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
        // Guarded apart from the screen, which still opens if the login throws.
        Guard(EnsureUserLoggedIn);
        Guard(show);
    }

    void EnsureUserLoggedIn()
    {
        if (ReadFirebaseUserId() is not { } userId) return;
        string name = ReadPlayerName();
        // Both must match: a player renamed from "Ann" to "Anna" is logged in again under the same
        // id.
        if (userId == LoggedInUserId && name == LoggedInUserName) return;
        var user = new Dictionary<string, string> { ["userId"] = userId };
        if (name.Length > 0) user["userName"] = name;
        // The id and name are stored only after the SDK accepts them, so a rejected login is tried
        // again when a screen is next opened.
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
        // 750 characters pass, 751 don't, nor does an id with an @. An empty id gives null without
        // the warning.
        if (id.Length <= MaxUserIdLength && !id.Contains('@')) return id.Length > 0 ? id : null;
        Log.Warning($"[HelpshiftService] Firebase user id '{id}' is not a valid Helpshift user id (max {MaxUserIdLength} chars, "
            + "not an e-mail); player stays anonymous.");
        return null;
    }

    /// <summary>Keeps the SDK's exceptions from reaching the game.</summary>
    void Guard(Action call)
    {
        try { call(); }
        catch (Exception exception) { Log.Exception(exception); }
    }
}
