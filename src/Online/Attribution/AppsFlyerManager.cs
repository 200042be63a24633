/*
 * Starts the attribution SDK and turns its callbacks into stored ad settings, campaign
 * announcements, invitations and analytics events. StartSdk waits for the services and the player
 * id before it initializes the SDK; until then m_sdk is null, and calls that need it are skipped
 * or, for invite links, refused. SDK callbacks may come on any thread and go through
 * PostToMainThread before they touch shared state. Campaigns come from the SDK's conversion data
 * or from the server, whose attribution sets a stored flag that shuts out the former. Invite links
 * have one pending request at a time, ended by an answer or a timeout.
 */
using System.Collections;
using System.Text.Json.Nodes;
using AdjustSupport;
using DorvoBrumo.Support;
using Engine.Loop;

namespace AppsFlyerSupport;

/// <summary>
/// The game's one entry to the attribution SDK. It also runs without an SDK, since it applies the server's attribution.
/// </summary>
public sealed class AppsFlyerManager : SingletonBehaviour<AppsFlyerManager>
{
    public const string MmpIdConfigKey = "appsflyer_id";
    /// <summary>
    /// Once this is true, no code here resets it. SegmentationService reads it as its sign that the
    /// server has confirmed the attribution.
    /// </summary>
    public const string BackendAttributionAppliedKey = "af_backend_attribution_applied";

    /// <summary>The first segment of an invite link's path.</summary>
    public const string InviteOneLinkId = "VVPe";
    public const string InviteCustomShortLinkParameter = "af_custom_shortlink";
    public const string InviteDeepLinkValue = "invite", InviteCampaign = "player_invite", InviteMediaSource = "af_app_invites";
    const string StatusKey = "af_conv_status";
    const string LateIdKey = "talven_appsflyer_id", PushTokenKey = "fcm_token", IOSDeviceTokenKey = "ios_remote_device_token";
    const float LateIdSeconds = 5;
    const float InviteLinkTimeoutSeconds = 15;

    /// <summary>
    /// The ad settings and the fields of the conversion data that fill them.
    /// ApplyBackendAttribution writes most of the same settings, so a renamed key must be changed
    /// in both places.
    /// </summary>
    static readonly (string Setting, string Field)[] s_adsConversionKeyMap =
    [
        ("af_conv_network", "media_source"), ("af_conv_campaign", "campaign"), ("af_conv_campaign_id", "campaign_id"),
        ("af_conv_adset", "af_adset"), ("af_conv_creative", "af_ad"), ("af_conv_creative_id", "af_ad_id"),
        ("af_conv_channel", "af_channel"), ("af_conv_site_id", "af_siteid"), ("af_conv_match_type", "match_type"),
    ];

    [Authored] string m_devKey = "", m_iosAppId = "";
    [Authored] bool m_debug;
    [Authored] PublicAddresses m_addresses = null!;

    /// <summary>
    /// Reused for each forwarded event, so it must be cleared before it is filled.
    /// </summary>
    readonly Dictionary<string, string> m_valuesMap = new(8);

    /// <summary>Null until the SDK is initialized.</summary>
    IAttributionSdk? m_sdk;

    /// <summary>
    /// Not null exactly while an invite link is awaited; CompleteInviteLinkGeneration clears it.
    /// </summary>
    TaskCompletionSource<string>? m_pendingInviteLink;

    /// <summary>Late subscribers read <see cref="LastRawCampaign"/>.</summary>
    public static event Action<string>? ConversionCampaignReceived;

    /// <summary>The same invitation may arrive more than once.</summary>
    public event Action<AppsFlyerInviteReferral>? InviteReferralReceived;

    /// <summary>Set by the program before the services start.</summary>
    public static IAttributionSdk? Sdk { get; set; }

    /// <summary>
    /// Reads the static Sdk, not m_sdk, so it can answer before initialization. Null means that
    /// there is no SDK or no id; the callers treat an empty id as a failure to get one.
    /// </summary>
    public static string? AppsflyerId => Sdk?.InstallId;

    public static string PropertyId => App.Identifier;

    public static string InviteCustomDomain => Instance.m_addresses.InviteCustomDomain;

    public static string InviteOneLinkDomain => Instance.m_addresses.InviteOneLinkDomain;

    public string? CustomerUserId { get; private set; }

    /// <summary>Null until conversion data or the server's attribution was applied in this run.</summary>
    public static string? LastRawCampaign { get; private set; }

    /// <summary>
    /// Read from the stored settings, so it may be true from an earlier run while LastRawCampaign
    /// is still null.
    /// </summary>
    public static bool BackendAttributionApplied => Config.Get(BackendAttributionAppliedKey, false);

    public AppsFlyerInviteReferral? LastInviteReferral { get; private set; }

    public override void OnCreate()
    {
        if (SetupInstance(persistOnLoad: true)) AnalyticsManager.TalvenIdReloaded += OnTalvenIdReloaded;
    }

    public override void OnStart()
    {
        // Without an SDK nothing is started, but attribution from the server can still be applied.
        if (IsInstance && Sdk is { } sdk) StartRoutine(StartSdk(sdk));
    }

    /// <summary>
    /// Removing a handler that was never added does nothing, so this needs no check of whether
    /// OnCreate subscribed.
    /// </summary>
    public override void OnDestroy() => AnalyticsManager.TalvenIdReloaded -= OnTalvenIdReloaded;

    public void SetCustomerUserId(string userId)
    {
        Log.Message("[AppsFlyerManager] AppsFlyer setCustomerUserId: " + userId);
        // Kept even while the SDK isn't ready, but StartSdk later replaces it with the player id.
        CustomerUserId = userId;
        m_sdk?.CustomerUserId = userId;
    }

    public static async Promise GetAppsFlyerIdAsync()
    {
        // Gives the SDK time to obtain its id after the start. An id that is still empty by then
        // is logged as an exception, while null ends quietly.
        await Promise.Wait(LateIdSeconds);
        if (AppsflyerId is not { } id) return;
        if (id.Length == 0) Log.Exception(new InvalidOperationException("Failed to get AppsFlyer ID"));
        else Config.Set(LateIdKey, id, ConfigFlags.Notify);
    }

    /// <summary>Null unless the text is whole pairs of hexadecimal digits.</summary>
    public static byte[]? ConvertHexStringToByteArray(string? hex) =>
        hex is { Length: > 0 } && hex.Length % 2 == 0 && hex.All(char.IsAsciiHexDigit) ? Convert.FromHexString(hex) : null;

    IEnumerator StartSdk(IAttributionSdk sdk)
    {
        yield return null;
        yield return null;
        // Registered before the wait below. Events sent until m_sdk is set reach the listener but
        // aren't forwarded.
        TalvenAnalytics.AddOnBeforeSendEventListener(this, OnBeforeTalvenEvent);
        while (!Service.IsInitialized || !CommonAnalyticsValues.HasTalvenId) yield return null;

        sdk.IsDebug = m_debug;
        // Subscribed before Initialize, so that answers to requests made during initialization are
        // not missed.
        sdk.RequestAnswered += OnRequestAnswered;
        sdk.Initialize(m_devKey, ApplicationUtility.IsIOS ? m_iosAppId : "", this);
        // Set only after Initialize, because the other methods take a non-null m_sdk as ready for
        // use.
        m_sdk = sdk;
        Guard("Failed to publish AppsFlyer id", PublishId);
        ConfigureInviteLinks();
        // The authored flag applies during initialization; from here on the sandbox state decides.
        sdk.IsDebug = ApplicationUtility.IsSandbox;
        // The id and the deep link handler are set before Start, so the first session already has
        // the player id and its deep link finds a listener.
        sdk.CustomerUserId = CustomerUserId = CommonAnalyticsValues.TalvenId;
        sdk.ObservePurchases(ApplicationUtility.IsSandbox);
        sdk.DeepLinkReceived += OnDeepLink;
        // On iOS the token comes as hexadecimal text and must be converted to bytes; elsewhere it
        // is passed on as it is.
        if (ApplicationUtility.IsIOS) Config.AddListener<string>(IOSDeviceTokenKey, OnIOSDeviceTokenChanged);
        else Config.AddListener<string>(PushTokenKey, OnPushTokenChanged);

        Log.Message("[AppsFlyerManager] AppsFlyer startSDK");
        sdk.Start(minSecondsBetweenSessions: 1, pushLinkKey: "af_push_link");
        GetAppsFlyerIdAsync().Forget();
    }

    void PublishId()
    {
        if (AppsflyerId is not { } id) return;
        // Read before the new id is stored, since the log text below compares the two.
        string stored = Config.Get(MmpIdConfigKey, ""), when = $"t+{Time.UnscaledNow:F2}s";
        // An empty id must not overwrite one stored by an earlier run.
        if (id.Length == 0)
        {
            Log.Warning($"[AppsFlyerManager] [MMP] AppsFlyer id EMPTY at {when} — " + (stored.Length == 0
                ? "nothing stored either; backend matching waits for a later session."
                : $"keeping stored id {stored}."));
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
        // Before the SDK is ready nothing needs to be done: StartSdk reads the current player id
        // itself.
        if (m_sdk != null) SetCustomerUserId(id);
    }

    void OnRequestAnswered(int statusCode, string? error) => PostToMainThread(() =>
    {
        // Only failures are logged; 200 is the HTTP status for success.
        if (statusCode != 200)
            m_sdk?.Log("AppsFlyerOnRequestResponse", $" status code {statusCode} || error: {error ?? "no_error"}");
    });

    void OnBeforeTalvenEvent(AnalyticsEvent evt)
    {
        if (!evt.SendToThirdParty) return;
        m_valuesMap.Clear();
        m_valuesMap["talven_session_id"] = evt.session_id;
        m_valuesMap["event_id"] = evt.event_id;
        m_valuesMap["vendor_id"] = CommonAnalyticsValues.VendorId;
        m_valuesMap["device_id"] = CommonAnalyticsValues.DeviceId;
        var (id, scope) = CommonAnalyticsValues.AppSet;
        // The app set values are optional, so they are left out rather than sent empty.
        if (!string.IsNullOrEmpty(id)) m_valuesMap["app_set_id"] = id;
        if (!string.IsNullOrEmpty(scope)) m_valuesMap["app_set_scope"] = scope;
        // The SDK sees names with "adjust" replaced: "adjust_attribution" is sent as
        // "mmp_attribution".
        m_sdk?.SendEvent(evt.event_name.Replace("adjust", "mmp", StringComparison.Ordinal), m_valuesMap);
    }

    /// <summary>Tokens are never logged: logs are attached to bug reports.</summary>
    void OnPushTokenChanged(string? oldToken, string? token)
    {
        if (string.IsNullOrEmpty(token)) return;
        Log.Message($"[AppsFlyerManager] AppsFlyer registerUninstall: {token.Length} characters");
        m_sdk?.UpdateServerUninstallToken(token);
    }

    void OnIOSDeviceTokenChanged(string? oldToken, string? token) => Guard("Failed to register uninstall", () =>
    {
        if (token == null) return;
        RegisterIOSUninstallToken(token);
        // One token is enough: the listener is removed after the first that isn't null, so later
        // changes are not registered here.
        Config.RemoveListener<string>(IOSDeviceTokenKey, OnIOSDeviceTokenChanged);
    });

    void RegisterIOSUninstallToken(string token)
    {
        // The text must have an even number of hexadecimal digits: "0aFF" gives the bytes 10 and
        // 255, while "abc" is refused. Only the length is logged.
        if (ConvertHexStringToByteArray(token) is not { } bytes)
        {
            Log.Error(
                $"[AppsFlyerManager] AppsFlyer registerUninstall skipped, invalid APNs token hex: {token.Length} characters");
            return;
        }

        Log.Message($"[AppsFlyerManager] AppsFlyer registerUninstall (iOS): {token.Length} characters");
        m_sdk?.RegisterUninstall(bytes);
    }

    void PostToMainThread(Action action, string? logMessage = null)
    {
        // On the main thread the action runs at once, before this method returns; from another
        // thread it runs later. Callers must cope with both, for instance by setting their state
        // before the call.
        if (MainThread.IsCurrent) Run();
        else MainThread.Post(Run);

        void Run()
        {
            if (!string.IsNullOrWhiteSpace(logMessage)) Log.Message($"[AppsFlyerManager] {logMessage}");
            action();
        }
    }

    static void Guard(string failure, Action step) => Log.Guard($"[AppsFlyerManager] {failure}", step);

    /// <summary>Thread-safe. From then on the SDK's conversion data is ignored permanently.</summary>
    public void ApplyBackendAttribution(
        bool organic, string? mediaSource, string? campaign, string? campaignId, string? adset, string? ad, string? channel,
        string? siteId, string? conversionType)
    {
        PostToMainThread(() => Guard("Failed to apply backend attribution", Apply), "AppsFlyer: applying backend attribution");

        void Apply()
        {
            // The same spelling that PersistConversionDataForAds produces, so readers of the
            // setting see one form from either source.
            string status = organic ? "organic" : "non_organic";
            (string, string?)[] values =
            [
                (StatusKey, status), ("af_conv_network", mediaSource), ("af_conv_campaign", campaign),
                ("af_conv_campaign_id", campaignId), ("af_conv_adset", adset), ("af_conv_creative", ad),
                ("af_conv_channel", channel), ("af_conv_site_id", siteId), ("af_conv_conversion_type", conversionType),
            ];
            // The flag must be set before the campaign is announced: SegmentationService reads it
            // while handling the announcement and would otherwise classify the campaign name
            // instead of using the server's segment.
            Config.Set(BackendAttributionAppliedKey, true);
            // Missing values are stored as empty text, so nothing from earlier SDK data is left to
            // mix with the server's attribution.
            foreach (var (key, value) in values) Config.Set(key, value ?? "");
            AnnounceCampaign(campaign);
            Log.Message($"[AppsFlyerManager] [MMP] Backend attribution APPLIED (authoritative, latched): status={status} "
                + $"network='{mediaSource}' campaign='{campaign}' adset='{adset}' creative='{ad}' — SDK conversion callbacks are "
                + "ignored from now on.");
        }
    }

    public void OnConversionDataSuccess(string conversionData) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onConversionDataSuccess", conversionData);
        Log.Message("[AppsFlyerManager] AF conversion: " + conversionData);
        Guard("Failed to parse conversion data", () => ApplyConversion(conversionData));
    });

    public void OnConversionDataFail(string error) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onConversionDataFail", error);
        TalvenAnalytics.SendEvent(new AFAttributionFailAnalyticsEvent(error));
    });

    public void OnAppOpenAttribution(string attributionData) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onAppOpenAttributionObsolete", attributionData);
        Log.Message("[AppsFlyerManager] AF attribution: " + attributionData);
        // Only the search for an invitation is guarded. The analytics event below takes the raw
        // text and doesn't depend on parsing.
        Guard("Failed to parse AppsFlyer app open attribution for invite referrer.", () => TakeReferral(
            AppsFlyerInviteReferral.Extract("app_open_attribution", isDeferred: false, Parse(attributionData)),
            logMissing: true));
        TalvenAnalytics.SendEvent(new AFAppOpenAttrAnalyticsEvent(attributionData));
    });

    public void OnAppOpenAttributionFailure(string error) => PostToMainThread(() =>
    {
        m_sdk?.Log("AppsFlyer, onAppOpenAttributionFailureObsolete", error);
        Log.Message("[AppsFlyerManager] AF attribution error: " + error);
        TalvenAnalytics.SendEvent(new AFAppOpenAttributionFailAnalyticsEvent(error));
    });

    /// <summary>
    /// Throws on malformed JSON and on valid JSON that isn't an object, such as "[]" or "null".
    /// Callers run it inside Guard.
    /// </summary>
    static JsonObject Parse(string json) =>
        JsonNode.Parse(json) as JsonObject ?? throw new FormatException("Expected an object.");

    static void AnnounceCampaign(string? campaign)
    {
        // Stored before the notification, so that a service that subscribes later can replay it. A
        // null campaign becomes empty text, because null stands for nothing announced yet.
        LastRawCampaign = campaign ?? "";
        Listeners.Notify(ConversionCampaignReceived, LastRawCampaign);
    }

    /// <summary>Fields that are missing from the data keep their stored values.</summary>
    static void PersistConversionDataForAds(JsonObject data)
    {
        // Normalizes the spelling: "Non-organic" is stored as "non_organic". A blank status leaves
        // the stored one alone.
        if (data["af_status"]?.ToString().Trim() is { Length: > 0 } status)
            Config.Set(StatusKey, status.ToLowerInvariant().Replace('-', '_').Replace(' ', '_'));
        foreach (var (setting, field) in s_adsConversionKeyMap)
        {
            if (data[field]?.ToString() is { Length: > 0 } value) Config.Set(setting, value);
        }
    }

    void ApplyConversion(string json)
    {
        var data = Parse(json);
        // Invitations and the analytics event come before the check below, so they still work
        // after the server's attribution has been applied; only the ad settings and the campaign
        // are withheld.
        TakeReferral(AppsFlyerInviteReferral.Extract("conversion_data", isDeferred: true, data), logMissing: false);
        TalvenAnalytics.SendEvent(new AdjustAttributionAnalyticsEvent(json));

        string verdict = $"status='{data["af_status"]}' campaign='{data["campaign"]}'";
        if (BackendAttributionApplied)
        {
            Log.Message("[AppsFlyerManager] [MMP] SDK conversion IGNORED for segmentation (backend verdict is authoritative). "
                + $"Client would have said: {verdict}.");
            return;
        }

        Guard("Failed to persist conversion data for ads", () => PersistConversionDataForAds(data));
        Log.Message("[AppsFlyerManager] [MMP] SDK conversion applied (client-side, pre-backend): " + verdict);
        // Announced even if the data names no campaign, which lets SegmentationService settle on
        // its default segment.
        AnnounceCampaign(data["campaign"]?.ToString());
    }

    /// <param name="path">Is used instead of the link's own.</param>
    public static string? ExtractShortLinkId(string? link, string? path = null)
    {
        // The link is parsed only if no path was given. The file check matters because on Unix
        // .NET takes a bare path such as "/abc" for an absolute file address.
        if (string.IsNullOrWhiteSpace(path) && Uri.TryCreate(link, UriKind.Absolute, out var uri) && !uri.IsFile)
            path = uri.AbsolutePath;
        if (string.IsNullOrWhiteSpace(path)) return null;
        string[] segments = path.Trim('/').Split('/');
        // With the invite id in front, the second segment counts: "/VVPe/abc123/" gives "abc123",
        // and "/VVPe" alone gives null. For other paths it is the last segment, so "/x/abc" gives
        // "abc". A path of just "/" gives empty text, which the callers treat as blank.
        return segments[0].Equals(InviteOneLinkId, StringComparison.OrdinalIgnoreCase)
            ? segments.ElementAtOrDefault(1) : segments[^1];
    }

    /// <summary>Requests made while a link is being fetched share that link.</summary>
    public Promise<string> GenerateInviteLinkAsync(IReadOnlyDictionary<string, string> parameters)
    {
        ArgumentNullException.ThrowIfNull(parameters);
        // Thrown directly to the caller rather than through the promise, as this method isn't
        // async.
        if (m_sdk == null) throw new InvalidOperationException("AppsFlyer SDK is not initialized.");
        // The parameters of the joining request are not used; it gets the link made for the first
        // one.
        if (m_pendingInviteLink != null)
        {
            Log.Message("[AppsFlyerManager] AppsFlyer invite link generation is already in progress.");
            return m_pendingInviteLink.Task.ToPromise();
        }

        ConfigureInviteLinks();
        // Must be set before the SDK is called, since an answer on the main thread completes it at
        // once and clears the field. The local variable keeps the request for the return below.
        var request = m_pendingInviteLink = new();
        GiveUpLaterAsync(request).Forget();
        Log.Message("[AppsFlyerManager] AppsFlyer generateUserInviteLink");
        m_sdk.GenerateUserInviteLink(parameters);
        return request.Task.ToPromise();
    }

    public void OnInviteLinkGenerated(string? link) => PostToMainThread(
        () => CompleteInviteLinkGeneration(
            link, string.IsNullOrWhiteSpace(link) ? "AppsFlyer returned an empty invite link." : null),
        "AppsFlyer invite link generated: " + link);

    public void OnInviteLinkGeneratedFailure(string error) => PostToMainThread(() => CompleteInviteLinkGeneration(null, error));

    public void OnOpenStoreLinkGenerated(string link) =>
        PostToMainThread(() => Log.Message("[AppsFlyerManager] AppsFlyer open store link generated: " + link));

    static string LogValue(string? value) => string.IsNullOrWhiteSpace(value) ? "null" : value;

    void ConfigureInviteLinks() => m_sdk?.ConfigureInviteLinks(InviteOneLinkId, InviteCustomDomain);

    /// <summary>Times the request out, so that an SDK that never answers doesn't block sharing until the next start.</summary>
    async Promise GiveUpLaterAsync(TaskCompletionSource<string> request)
    {
        await Promise.Wait(InviteLinkTimeoutSeconds);
        // Compares the request itself, so the timer of a request that was answered can't end a
        // newer one.
        if (m_pendingInviteLink == request) CompleteInviteLinkGeneration(null, "No invite link arrived in time.");
    }

    void CompleteInviteLinkGeneration(string? link, string? error)
    {
        if (error != null) Log.Error("[AppsFlyerManager] AppsFlyer invite link generation failed: " + error);
        var request = m_pendingInviteLink;
        // Cleared before the request is completed, because continuations may run inside SetResult
        // or SetException and ask for another link, which must start a new request.
        m_pendingInviteLink = null;
        // Happens, for instance, when the SDK answers after the timeout.
        if (request == null) Log.Warning("[AppsFlyerManager] Received AppsFlyer invite link callback without a pending request.");
        else if (error != null) request.SetException(new InvalidOperationException(error));
        else request.SetResult(link!);
    }

    void OnDeepLink(DeepLinkResult result) => PostToMainThread(() =>
    {
        Log.Message("[AppsFlyerManager] AF deep link: " + result.RawText);
        // Stays null if the text is blank or can't be parsed; Extract skips null roots and then
        // relies on the SDK's own map.
        JsonObject? raw = null;
        if (!string.IsNullOrWhiteSpace(result.RawText))
            Guard("Failed to parse raw AppsFlyer deep link callback for invite referrer.", () => raw = Parse(result.RawText));
        // The SDK's map goes first, so its values win over those in the raw text.
        var referral = AppsFlyerInviteReferral.Extract("deep_link", result.IsDeferred, result.DeepLink, raw);
        TakeReferral(referral, logMissing: true);
        TalvenAnalytics.SendEvent(new AFDeepLinkAnalyticsEvent(result, referral));
    }, "AppsFlyer deep link.");

    void TakeReferral(AppsFlyerInviteReferral referral, bool logMissing)
    {
        LogInviteReferral(referral, logMissing);
        // Both are required: a customer id alone may come from a link that is no invitation, and
        // an invitation without a referrer has nobody to credit.
        if (!referral.HasReferrer || !referral.HasInviteSignal) return;
        // Stored before the notification, so listeners and later readers see the same invitation.
        // A newer one replaces it.
        LastInviteReferral = referral;
        Listeners.Notify(InviteReferralReceived, referral, static e =>
            Log.Exception(new InvalidOperationException("[AppsFlyerManager] Failed to dispatch AppsFlyer invite referral.", e)));
    }

    void LogInviteReferral(AppsFlyerInviteReferral referral, bool logMissing)
    {
        string link = $"deep_link_value={LogValue(referral.DeepLinkValue)}, deferred={referral.IsDeferred}";
        string origin = $"media_source={LogValue(referral.MediaSource)}, campaign={LogValue(referral.Campaign)}, "
            + $"channel={LogValue(referral.Channel)}";
        if (referral.HasReferrer)
        {
            Log.Message($"[AppsFlyerManager] AF invite referrer found from {referral.Source}: referrer_id={referral.ReferrerId}, "
                + $"referral_id={LogValue(referral.AppsflyerShortLinkId)}, {link}, "
                + $"first_launch={referral.IsFirstLaunch}, {origin}, "
                + $"invite_link={LogValue(referral.AppsflyerLink)}, inviter_appsflyer_id={LogValue(referral.SenderAppsflyerId)}, "
                + $"inviter_talven_id={LogValue(referral.InviterTalvenId)}");
        }
        else if (referral.HasInviteSignal)
        {
            Log.Warning($"[AppsFlyerManager] AF invite data found without referrer from {referral.Source}: {link}, {origin}");
        }
        else if (logMissing)
        {
            Log.Message($"[AppsFlyerManager] AF invite referrer not found from {referral.Source}: {link}, {origin}");
        }
    }
}
