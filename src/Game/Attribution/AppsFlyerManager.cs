/*
 * Starts the attribution SDK, gives it the player's id and push tokens, and forwards analytics
 * events to it. OnStart launches StartSdk, which waits for the services and the analytics id,
 * initializes the SDK and only then sets m_sdk. Until that point, or without an SDK, calls through
 * m_sdk do nothing, while config and analytics work goes on. SDK callbacks pass through
 * PostToMainThread, and steps that may throw run inside Try.
 */
using System.Collections;
using Engine.Loop;

namespace AppsFlyerSupport;

/// <summary>
/// The game's one entry to the attribution SDK. It also runs without an SDK, since it applies the server's attribution.
/// </summary>
public sealed partial class AppsFlyerManager : SingletonBehaviour<AppsFlyerManager>
{
    public const string MmpIdConfigKey = "appsflyer_id";

    const string LateIdKey = "talven_appsflyer_id", PushTokenKey = "fcm_token", IOSDeviceTokenKey = "ios_remote_device_token";
    const float LateIdSeconds = 5;

    /// <summary>
    /// Reused for each forwarded event, so its contents hold only until the next one.
    /// </summary>
    readonly Dictionary<string, string> m_valuesMap = new(8);

    [Authored] string m_devKey = "", m_iosAppId = "";
    [Authored] bool m_debug;

    /// <summary>Null until the SDK is initialized.</summary>
    IAttributionSdk? m_sdk;

    /// <summary>
    /// Clears the static state on a fresh start, including the subscribers of
    /// ConversionCampaignReceived, so nothing carries over from an earlier run.
    /// </summary>
    static AppsFlyerManager() =>
        FreshStart.Add(static () => (Sdk, LastRawCampaign, ConversionCampaignReceived) = (null, null, null));

    /// <summary>Set by the program before the services start.</summary>
    public static IAttributionSdk? Sdk { get; set; }

    /// <summary>
    /// Null without an SDK, empty when the SDK has no id to give. PublishId and GetAppsFlyerIdAsync
    /// treat the two differently.
    /// </summary>
    public static string? AppsflyerId => Sdk?.InstallId;

    public static string PropertyId => App.Identifier;

    public string? CustomerUserId { get; private set; }

    public override void OnCreate()
    {
        if (SetupInstance(persistOnLoad: true)) AnalyticsManager.TalvenIdReloaded += OnTalvenIdReloaded;
    }

    public override void OnStart()
    {
        // The check of IsInstance keeps a duplicate of this behaviour from starting the SDK a
        // second time.
        if (IsInstance && Sdk is { } sdk) StartRoutine(StartSdk(sdk));
    }

    /// <summary>
    /// Also runs for an object that never subscribed; removing an absent handler does nothing.
    /// </summary>
    public override void OnDestroy() => AnalyticsManager.TalvenIdReloaded -= OnTalvenIdReloaded;

    public void SetCustomerUserId(string userId)
    {
        Log.Message("[AppsFlyerManager] AppsFlyer setCustomerUserId: " + userId);
        CustomerUserId = userId;
        m_sdk?.CustomerUserId = userId;
    }

    /// <summary>
    /// Reads the id again some seconds after the start and stores it under a key separate from that
    /// of PublishId. No SDK ends it silently, and an empty id is logged as an error.
    /// </summary>
    public static async Promise GetAppsFlyerIdAsync()
    {
        await Promise.Wait(LateIdSeconds);
        if (AppsflyerId is not { } id) return;
        if (id.Length == 0) Log.Exception(new InvalidOperationException("Failed to get AppsFlyer ID"));
        else Config.Set(LateIdKey, id, ConfigFlags.Notify);
    }

    /// <summary>Null unless the text is whole pairs of hexadecimal digits.</summary>
    public static byte[]? ConvertHexStringToByteArray(string? hex) =>
        hex is { Length: > 0 } && hex.Length % 2 == 0 && hex.All(char.IsAsciiHexDigit) ? Convert.FromHexString(hex) : null;

    /// <summary>
    /// The order matters: the customer id is set and the deep link handler attached before Start,
    /// so that the first session has both.
    /// </summary>
    IEnumerator StartSdk(IAttributionSdk sdk)
    {
        yield return null;
        yield return null;
        // Added before the wait below, but events sent until m_sdk is set are not forwarded.
        TalvenAnalytics.AddOnBeforeSendEventListener(this, OnBeforeTalvenEvent);
        while (!Service.IsInitialized || !CommonAnalyticsValues.HasTalvenId) yield return null;

        sdk.IsDebug = m_debug;
        sdk.RequestAnswered += OnRequestAnswered;
        sdk.Initialize(m_devKey, ApplicationUtility.IsIOS ? m_iosAppId : "", this);
        // Set after Initialize, so that code testing m_sdk for null never meets an SDK that isn't
        // initialized.
        m_sdk = sdk;
        // A failure here is only logged and doesn't stop the start.
        Try("Failed to publish AppsFlyer id", PublishId);
        ConfigureInviteLinks();
        sdk.IsDebug = ApplicationUtility.IsSandbox;
        sdk.CustomerUserId = CustomerUserId = CommonAnalyticsValues.TalvenId;
        sdk.ObservePurchases(ApplicationUtility.IsSandbox);
        sdk.DeepLinkReceived += OnDeepLink;
        // Each platform listens to its own token: iOS needs the device token as bytes, the other
        // branch passes its token on as text.
        if (ApplicationUtility.IsIOS) Config.AddListener<string>(IOSDeviceTokenKey, OnIOSDeviceTokenChanged);
        else Config.AddListener<string>(PushTokenKey, OnPushTokenChanged);

        Log.Message("[AppsFlyerManager] AppsFlyer startSDK");
        sdk.Start(minSecondsBetweenSessions: 1, pushLinkKey: "af_push_link");
        GetAppsFlyerIdAsync().Forget();
    }

    void PublishId()
    {
        if (AppsflyerId is not { } id) return;
        // Read before the new id is written, as the message below compares the two.
        string stored = Config.Get(MmpIdConfigKey, ""), when = $"t+{Time.UnscaledNow:F2}s";
        if (id.Length == 0)
        {
            Log.Warning($"[AppsFlyerManager] [MMP] AppsFlyer id EMPTY at {when} — " + (stored.Length == 0
                ? "nothing stored either; backend matching waits for a later session."
                : $"keeping stored id {stored}."));
            // An empty id must not overwrite the stored one, which remains usable for matching.
            return;
        }

        Config.Set(MmpIdConfigKey, id);
        string change = stored.Length == 0 ? "first launch — none stored before"
            : stored == id ? "unchanged from stored"
            : $"CHANGED from {stored}";
        Log.Message($"[AppsFlyerManager] [MMP] AppsFlyer id published at {when}: {id} ({change})");
    }

    void OnTalvenIdReloaded(string id)
    {
        // Before the SDK is ready there is nothing to do, because StartSdk reads the current id
        // itself.
        if (m_sdk != null) SetCustomerUserId(id);
    }

    void OnRequestAnswered(int statusCode, string? error) => PostToMainThread(() =>
    {
        // Answers with status 200 are left out of the log.
        if (statusCode != 200)
            m_sdk?.Log("AppsFlyerOnRequestResponse", $" status code {statusCode} || error: {error ?? "no_error"}");
    });

    /// <summary>
    /// Called before an analytics event is sent. Events that aren't meant for third parties stop
    /// here; the others go on with ids only, not with their own parameters.
    /// </summary>
    void OnBeforeTalvenEvent(AnalyticsEvent evt)
    {
        if (!evt.SendToThirdParty) return;
        m_valuesMap.Clear();
        m_valuesMap["talven_session_id"] = evt.session_id;
        m_valuesMap["event_id"] = evt.event_id;
        m_valuesMap["vendor_id"] = CommonAnalyticsValues.VendorId;
        m_valuesMap["device_id"] = CommonAnalyticsValues.DeviceId;
        var (id, scope) = CommonAnalyticsValues.AppSet;
        // Left out when empty, so the SDK gets no blank entry for it.
        if (!string.IsNullOrEmpty(id)) m_valuesMap["app_set_id"] = id;
        if (!string.IsNullOrEmpty(scope)) m_valuesMap["app_set_scope"] = scope;
        // Each "adjust" in the name is replaced, so "adjust_x" would go out as "mmp_x".
        m_sdk?.SendEvent(evt.event_name.Replace("adjust", "mmp", StringComparison.Ordinal), m_valuesMap);
    }

    /// <summary>Tokens are never logged: logs are attached to bug reports.</summary>
    void OnPushTokenChanged(string? oldToken, string? token)
    {
        if (string.IsNullOrEmpty(token)) return;
        Log.Message($"[AppsFlyerManager] AppsFlyer registerUninstall: {token.Length} characters");
        m_sdk?.UpdateServerUninstallToken(token);
    }

    void OnIOSDeviceTokenChanged(string? oldToken, string? token) => Try("Failed to register uninstall", () =>
    {
        if (token == null) return;
        RegisterIOSUninstallToken(token);
        // Only the first token that isn't null is handled. The listener is removed after the
        // registration, so if that throws, the next change tries again.
        Config.RemoveListener<string>(IOSDeviceTokenKey, OnIOSDeviceTokenChanged);
    });

    void RegisterIOSUninstallToken(string token)
    {
        // "0aff" becomes the bytes 0A and FF; an odd length or another character gives null and
        // skips the registration.
        if (ConvertHexStringToByteArray(token) is not { } bytes)
        {
            Log.Error(
                $"[AppsFlyerManager] AppsFlyer registerUninstall skipped, invalid APNs token hex: {token.Length} characters");
            return;
        }

        Log.Message($"[AppsFlyerManager] AppsFlyer registerUninstall (iOS): {token.Length} characters");
        m_sdk?.RegisterUninstall(bytes);
    }

    /// <summary>
    /// On the main thread the action has finished when this returns; from another thread it is
    /// queued and runs later. Exceptions are not caught here.
    /// </summary>
    void PostToMainThread(Action action, string? logMessage = null)
    {
        if (MainThread.IsCurrent) Run();
        else MainThread.Post(Run);

        void Run()
        {
            if (!string.IsNullOrWhiteSpace(logMessage)) Log.Message($"[AppsFlyerManager] {logMessage}");
            action();
        }
    }

    /// <summary>
    /// Logs a failed step with its cause as inner exception and lets the caller continue, so later
    /// steps can't count on this one having worked.
    /// </summary>
    void Try(string failure, Action step)
    {
        try { step(); }
        catch (Exception exception) { Log.Exception(new InvalidOperationException($"[AppsFlyerManager] {failure}", exception)); }
    }
}
