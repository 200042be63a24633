using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Device;
using Engine.Loop;
using Foundation.JS;
using Foundation.WorkScheduling;

namespace DorvoBrumo.Ads;

/// <summary>
/// Everything about ads, including whether the player sees any. Its state belongs to the main thread; SDK callbacks from other
/// threads are queued for it.
/// </summary>
public sealed class AppLovinMaxService : Service<AppLovinMaxService>, IPlayerSaveReloadable
{
    /// <summary>The placement of ads that are shown from the options panel.</summary>
    public const string DebugPlacement = "debug";

    public const string DecisionScriptConfigKey = "interstitial_decision_js_v1";
    public const string AdmonEcpmScriptConfigKey = "admon_ecpm_js_v2";

    internal const string LevelCompleted = "level_completed";
    internal const string LevelFailed = "level_failed";
    internal const string LevelQuit = "level_quit";
    internal const string NotReady = "not_ready";
    internal const string InFlight = "in_flight";
    internal const string DecisionGate = "decision_gate";
    internal const string TakeRace = "take_race";

    const string AdsRemovedKey = "ads_removed";
    const string AdsRemovedUntilKey = "ads_removed_until_ms";
    const string AdsEnabledKey = "admin_ads_enabled";
    const string AdminCpmEngineKey = "admin_cpm_engine_enabled";
    const string AdminCpmVariantKey = "admin_cpm_engine_variant";
    const string RewardedStubKey = "admin_rewarded_stub";
    const string EventTrackingKnob = "al_event_tracking_enabled";
    const int MaxPendingTrackedEvents = 32;
    const int MaxHealEvents = 40;
    const double ReachabilityPollSeconds = 1;
    const double ReachabilityKickSeconds = 2;

    /// <summary>The engine steps that repair its own state.</summary>
    static readonly string[] s_healSteps =
    [
        "STUCK_REISSUE", "FOCUS_REISSUE", "READY_INVALIDATED", "STALE_READY", "ADOPT_READY", "FINISH_RETARGET",
        "DISPLAYED_ORPHAN", "DISPLAYED_MISMATCH", "FLOOR_THREW",
    ];

    static readonly string[] s_iabPrivacyKeys = ["IABGPP_HDR_GppString", "IABUSPrivacy_String", "IABTCF_TCString"];

    readonly MainThreadQueue m_queue = new();
    readonly AdShows m_shows;
    readonly AdScripts m_scripts;
    readonly InterstitialGate m_gate;
    readonly List<(string Name, Dictionary<string, string>? Parameters)> m_pendingTrackedEvents = [];

    /// <summary>Units A, B and C of this build; the server can name others.</summary>
    [Authored] List<string> m_defaultInterstitialUnits = [];
    [Authored] List<string> m_defaultRewardedUnits = [];
    [Authored] string m_defaultBannerUnit = "";

    /// <summary>Without a key the route by the ad floor SDK stays off.</summary>
    [Authored] string m_meticaApiKey = "";
    [Authored] string m_maxSdkKey = "";

    [Authored] JSAsset? m_interstitialDecisionScript;
    [Authored] JSAsset? m_admonEcpmScript;

    [Authored] List<JSAsset> m_debugDecisionVariants = [];

    /// <summary>In the order of <see cref="MaxCpmVariant"/>.</summary>
    [Authored] List<JSAsset> m_debugAdmonEcpmVariants = [];

    /// <summary>Countries that the SDK wrongly counts under the GDPR.</summary>
    [Authored] List<string> m_gdprMisclassifiedCountries = [];

    JSAsset? m_debugAdmonEcpmScriptAtLaunch;
    AdScriptContext? m_scriptContext;
    int m_healEventsThisSession;
    bool m_bannerCreated;
    bool m_lastReachable;
    bool m_reachabilityKickPending;
    double m_nextReachabilityPollAt;

    public AppLovinMaxService()
    {
        m_shows = new AdShows(this, placement => Listeners.Notify(RewardedWatched, placement));
        m_scripts = new AdScripts(BuildScriptContext);
        m_gate = new InterstitialGate(this, m_shows, m_scripts);
        Route = new AdRoute(this, m_shows, m_queue);
    }

    /// <summary>A reward was earned; gives the placement.</summary>
    public event Action<string?>? RewardedWatched;

    /// <summary>From here on, <see cref="InterstitialsEnabled"/> is the script's answer.</summary>
    public event Action? ScriptsInitialized;

    /// <summary>Supplies the id of the level attempt that an ad is shown in.</summary>
    public static Func<string?>? GameGuidProvider { get; set; }

    /// <summary>Gives the player's purchases as {"count", "purchases"}.</summary>
    public static Func<object>? IapSnapshotProvider { get; set; }

    public bool AdsInitialized => Route.AdsInitialized;

    public bool MeticaEnabled => Route.IsMetica;

    /// <summary>The server says that the account sees no ads.</summary>
    public static bool HasNoAdsEntitlement => BackendService.Instance.HasEntitlement("no_ads");

    /// <summary>Permanently or temporarily.</summary>
    public bool AdsRemoved => AdsRemovedByPurchase || AdsRemovedRemainingMs > 0 || HasNoAdsEntitlement;

    /// <summary>There is no removal left to sell. May run the script, so don't call it every frame.</summary>
    public bool AdsRemovedPermanently => AdsRemovedByPurchase || !InterstitialsEnabled || HasNoAdsEntitlement;

    /// <summary>There are ads to remove. False until the script has said so. May run it, so don't call it every frame.</summary>
    public bool CanSellAdRemoval => m_scripts.IsInitialized && !AdsRemovedPermanently;

    /// <summary>Permanently, on this device.</summary>
    public bool AdsRemovedByPurchase { get; private set; }

    /// <summary>UTC in Unix milliseconds; 0 if there never was such a time.</summary>
    public long AdsRemovedUntilMs => Config.Get(AdsRemovedUntilKey, 0L);

    public long AdsRemovedRemainingMs => Math.Max(0, AdsRemovedUntilMs - TimeUtility.UnixMilliseconds);

    public bool BannersEnabled => AdsEnabled && !AdsRemoved && (Config.Get("banners_enabled", false) || DebugBannerForced);

    /// <summary>For the options panel.</summary>
    public string LastInterstitialDecision
    {
        get => m_gate.LastDecision;
        set => m_gate.LastDecision = value;
    }

    public bool InterstitialReady => Engine?.IsReady(AdKind.Interstitial) ?? false;

    /// <summary>May run the script, so don't call it every frame.</summary>
    public bool InterstitialsEnabled => m_scripts.BoolOrTrue("interstitialAdsEnabled", "interstitial_ui");

    /// <summary>Whether screens show their buttons for rewarded ads. May run the script, so don't call it every frame.</summary>
    public bool RewardedEnabled => DebugRewardedEnabled && m_scripts.BoolOrTrue("rewardedAdsEnabled", "rewarded_ui");

    public bool RewardedReady => RewardedStubEnabled || (Engine?.IsReady(AdKind.Rewarded) ?? false);

    public bool SubstituteReady =>
        AdShows.AllowsSubstitutes && !MeticaEnabled && !m_shows.IsInterstitialOpen && InterstitialReady;

    public bool RewardedOrSubstituteReady => RewardedReady || SubstituteReady;

    /// <summary>A rewarded ad is being shown, and its reward may still come.</summary>
    public bool IsRewardOpen => m_shows.IsRewardOpen;

    /// <inheritdoc cref="AdShows.LastRewardedWasDisplayed"/>
    public bool LastRewardedWasDisplayed => m_shows.LastRewardedWasDisplayed;

    /// <summary>Only an ad network that asks for consent has options to change.</summary>
    public bool PrivacyOptionsAvailable => Route.HasSdkStarted
        && Sdk is { HasSupportedConsentPlatform: true } sdk && (IsUnderGdpr(sdk.Consent) || HasIabPrivacyString(sdk));

    /// <summary>Interstitials and the banner.</summary>
    public bool AdsEnabled
    {
        get => Preferences.GetInt(AdsEnabledKey, 1) == 1;
        set
        {
            SavePreference(AdsEnabledKey, value ? 1 : 0);
            SwitchBanner(value);
        }
    }

    public bool DebugBannerForced
    {
        get;
        set => SwitchBanner(field = value);
    }

    public bool DebugRewardedEnabled { get; set; } = true;

    /// <summary>A simulated ad takes the place of the network's.</summary>
    public bool RewardedStubEnabled
    {
        get => Preferences.GetInt(RewardedStubKey) == 1;
        set => SavePreference(RewardedStubKey, value ? 1 : 0);
    }

    public bool IsRewardedStubActive => RewardedStubEnabled;

    /// <summary>Whether the floor script is used. A running engine keeps its setting.</summary>
    public bool DebugCpmEngineEnabled
    {
        get => Preferences.GetInt(AdminCpmEngineKey, CpmConfigOr("max_cpm_engine_enabled", true) ? 1 : 0) == 1;
        set => SavePreference(AdminCpmEngineKey, value ? 1 : 0);
    }

    /// <summary>Takes effect at the next start.</summary>
    public MaxCpmVariant DebugCpmVariant
    {
        get => Known((MaxCpmVariant)Preferences.GetInt(AdminCpmVariantKey));
        set => SavePreference(AdminCpmVariantKey, (int)Known(value));
    }

    /// <summary>The alternative that replaces the decision script; -1 for none.</summary>
    public int DebugScriptOverrideIndex
    {
        get;
        set
        {
            field = value >= 0 && value < m_debugDecisionVariants.Count ? value : -1;
            m_scripts.InvalidateSelection();
        }
    } = -1;

    public string DebugScriptOverrideName => DebugDecisionVariant is var script && script != null ? script.Name : "none";

    /// <summary>The scripts see it in place of the campaign that the install came from.</summary>
    public string DebugCampaignOverride { get; set => field = value ?? ""; } = "";

    internal AdRoute Route { get; }

    internal MaxCpmEngine? Engine => Route.Engine;

    internal IAdSdk? Sdk => Route.Sdk;

    internal bool IsReachable => m_lastReachable;

    internal ScriptIdentity DecisionIdentity => m_scripts.Identity;

    internal LaunchScopedJsRuntime? FloorRuntime => m_scripts.FloorRuntime;

    internal bool AreScriptsWarmedUp => m_scripts.IsWarmedUp;

    internal static double NowMs => TimeUtility.UnixMilliseconds;

    JSAsset? DebugDecisionVariant => DebugScriptOverrideIndex < 0 ? null : m_debugDecisionVariants[DebugScriptOverrideIndex];

    public override void PrepareSingletonInstance()
    {
        base.PrepareSingletonInstance();
        PersistentJobService.Register<ReportAdEcpmJob>(ReportAdEcpmJob.Key);
    }

    public override void OnCreate()
    {
        base.OnCreate();
        LoadAdRemoval();
        LoadAdminSettings();
        ReadDeviceState();
        m_shows.ReportInterruptedAttempts();
        m_scriptContext = new AdScriptContext(this, m_shows);
        TrackGameEvent("app_open");
        if (AdSdks.Mediation == null) return;
        Route.Start(new AdRouteSettings(
            m_defaultInterstitialUnits, m_defaultRewardedUnits, m_defaultBannerUnit, m_meticaApiKey, m_maxSdkKey));
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        if (AdSdks.Mediation != null) m_scripts.WarmUp(m_admonEcpmScript, [.. m_defaultRewardedUnits]);
    }

    public override void OnUpdate()
    {
        base.OnUpdate();
        m_queue.Update();
        PollReachability(Time.SinceStart);
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        m_shows.OnFocus(hasFocus);
        if (!hasFocus || !Route.IsSdkInitialized) return;
        m_queue.Drain();
        Engine?.RefillAfterFocus();
    }

    public override void OnQuit()
    {
        base.OnQuit();
        Route.Stop();
    }

    public void OnPlayerSaveReset() => FollowRemoval();

    public static string NewAdAttemptId() => Guid.NewGuid().ToString("N");

    /// <summary>Sends a game event to the ad network. Pairs without a key or value are left out. Never throws.</summary>
    public static void TrackGameEvent(
        string name, string? key = null, string? value = null, string? key2 = null, string? value2 = null)
    {
        Dictionary<string, string>? parameters = null;
        if (key != null && value != null) (parameters = [])[key] = value;
        if (key2 != null && value2 != null) (parameters ??= [])[key2] = value2;
        Instance.TrackOrQueue(name, parameters);
    }

    /// <summary>Calls back exactly once: after the interstitial, or at once if none is due.</summary>
    public void OnLevelCompleted(int level, LevelDifficulty difficulty, Action? onAdClosed, string? gameGuid)
    {
        if (!TryShowInterstitial(level, difficulty, LevelCompleted, onAdClosed, gameGuid)) onAdClosed?.Invoke();
    }

    /// <inheritdoc cref="OnLevelCompleted"/>
    public void OnLevelFailed(int level, LevelDifficulty difficulty, Action? onAdClosed, string? gameGuid)
    {
        if (!TryShowInterstitial(level, difficulty, LevelFailed, onAdClosed, gameGuid)) onAdClosed?.Invoke();
    }

    /// <inheritdoc cref="OnLevelCompleted"/>
    public void OnLevelQuit(int level, LevelDifficulty difficulty, Action? onAdClosed, string? gameGuid)
    {
        if (!TryShowInterstitial(level, difficulty, LevelQuit, onAdClosed, gameGuid)) onAdClosed?.Invoke();
    }

    /// <summary>Whether <see cref="OnLevelCompleted"/> would show an ad.</summary>
    public bool CanShowLevelCompletedInterstitial(int level, LevelDifficulty difficulty, string? gameGuid) =>
        m_gate.Precheck(new(level, difficulty, LevelCompleted), gameGuid);

    /// <returns>False if none started; the callback doesn't run then.</returns>
    public bool TryShowInterstitial(int level, LevelDifficulty difficulty, string placement, Action? onClosed, string? gameGuid)
    {
        var occasion = new AdOccasion(level, difficulty, placement);
        if (!m_gate.Decide(occasion, gameGuid, reusePrecheck: placement == LevelCompleted)) return false;
        if (m_shows.TryTakeInterstitial() is not { } unit)
        {
            m_gate.Block(occasion, NotReady, TakeRace);
            return false;
        }

        var attempt = new AdAttempt(m_gate.Ids.Id, AdText.Interstitial, placement, m_gate.Ids.GameGuid, unit);
        m_shows.ShowInterstitial(attempt, level, onClosed, DecisionIdentity);
        return true;
    }

    public void LoadInterstitial() => Engine?.Refill(AdKind.Interstitial);

    /// <summary>
    /// Shows a rewarded ad. Screens call <c>UIController.WatchRewardedAdAsync</c> instead, which covers them meanwhile and
    /// explains a failure.
    /// </summary>
    /// <param name="onComplete">Runs exactly once, with whether the reward was earned.</param>
    /// <param name="adAttemptId">One that the caller has already reported with; see <see cref="NewAdAttemptId"/>.</param>
    /// <returns>False if no ad started; the callback has then run already.</returns>
    public bool ShowRewarded(
        Action<bool>? onComplete, string? placement,
        string? adAttemptId = null, string? rewardItemsJson = null, string? gameGuid = null)
    {
        CatchUp();
        return m_shows.ShowRewarded(onComplete, placement, adAttemptId, rewardItemsJson, gameGuid);
    }

    /// <summary>Reports that no ad was ready, for callers that checked readiness themselves.</summary>
    public void ReportRewardedNotReady(string? placement, string? adAttemptId) =>
        m_shows.ReportRewardedNotReady(placement, adAttemptId);

    public void LoadRewarded() => Engine?.Refill(AdKind.Rewarded);

    public void SetAdsRemoved()
    {
        AdsRemovedByPurchase = true;
        SavePreference(AdsRemovedKey, 1);
        HideBanner();
    }

    /// <summary>Begins now, or at the end of the time that is running.</summary>
    public void SetAdsRemovedForSeconds(long seconds)
    {
        if (seconds <= 0) return;
        SaveAdsRemovedUntil(Math.Max(AdsRemovedUntilMs, TimeUtility.UnixMilliseconds) + seconds * 1000);
        FollowRemoval();
    }

    /// <summary>Only if <see cref="BannersEnabled"/>.</summary>
    public void ShowBanner()
    {
        if (!BannersEnabled || Route.BannerUnit.Length == 0) return;
        if (!m_bannerCreated) Sdk!.CreateBanner(Route.BannerUnit);
        m_bannerCreated = true;
        Sdk!.SetBannerVisible(Route.BannerUnit, true);
    }

    public void HideBanner()
    {
        if (m_bannerCreated) Sdk!.SetBannerVisible(Route.BannerUnit, false);
    }

    public void ShowPrivacyOptions(Action? onCompleted)
    {
        if (Sdk is not { } sdk)
        {
            onCompleted?.Invoke();
            return;
        }

        sdk.ShowConsentFlow(() => m_queue.Post(() =>
        {
            ApplyFirebaseConsent(sdk.Consent);
            onCompleted?.Invoke();
        }));
    }

    /// <summary>A dry run of the decision: nothing is shown or reported.</summary>
    public bool DebugEvaluateInterstitial(int level, LevelDifficulty difficulty, bool won)
    {
        var occasion = new AdOccasion(level, difficulty, won ? LevelCompleted : LevelFailed);
        string? reason = m_gate.Evaluate(occasion);
        m_gate.NoteDecision(reason == null ? "WOULD SHOW (dry-run)" : "BLOCK " + reason, occasion);
        return reason == null;
    }

    public void DebugShowInterstitial()
    {
        if (m_shows.IsInterstitialOpen) Log.Warning("[AppLovinMaxService] Interstitial already in flight.");
        else if (m_shows.TryTakeInterstitial() is not { } unit) Log.Warning("[AppLovinMaxService] Interstitial not ready.");
        else
        {
            m_gate.ForgetPrecheck();
            var attempt = new AdAttempt(NewAdAttemptId(), AdText.Interstitial, DebugPlacement, CurrentGameGuid(), unit);
            m_shows.ShowInterstitial(attempt, 0, null, default);
        }
    }

    public void DebugShowRewarded()
    {
        if (RewardedReady) ShowRewarded(null, DebugPlacement);
        else Log.Warning("[AppLovinMaxService] Rewarded not ready.");
    }

    public void DebugShowSdkDebugger() => Sdk?.ShowDebugger();

    /// <summary>The device's state may have changed since the last frame, and callbacks may be waiting.</summary>
    internal void CatchUp()
    {
        AdDeviceState.Refresh();
        m_queue.Drain();
    }

    internal void InitializeScripts()
    {
        if (m_scripts.IsInitialized) return;
        m_scripts.Initialize(
            m_interstitialDecisionScript, () => DebugDecisionVariant, m_admonEcpmScript, () => m_debugAdmonEcpmScriptAtLaunch);
        Listeners.Notify(ScriptsInitialized);
    }

    internal Dictionary<string, object> BuildScriptContext(AdOccasion occasion) => m_scriptContext!.Build(occasion);

    internal void FlushPendingTrackedEvents()
    {
        var pending = m_pendingTrackedEvents.ToArray();
        m_pendingTrackedEvents.Clear();
        foreach (var (name, parameters) in pending) TrackOrQueue(name, parameters);
    }

    internal void OnAdEcpmMeasured(double ecpm, string network, string unit) => m_queue.Schedule(0, () =>
    {
        var job = new ReportAdEcpmJob { Ecpm = ecpm, Network = network, AdUnitId = unit };
        if (PersistentJobService.Instance.AddJob(job, ReportAdEcpmJob.Key) != null) SavePreference(AdRoute.AdEcpmMeasuredKey, 1);
    });

    internal void OnCpmTrace(string step, string detail)
    {
        if (!s_healSteps.Contains(step) || m_healEventsThisSession == MaxHealEvents) return;
        m_healEventsThisSession++;
        m_shows.Send(new CpmHealAnalyticsEvent(step, detail, m_lastReachable));
    }

    internal bool IsMisclassified(AdConsent consent) => consent.Geography == ConsentGeography.Gdpr
        && m_gdprMisclassifiedCountries.Contains(consent.CountryCode, StringComparer.OrdinalIgnoreCase);

    internal void ApplyFirebaseConsent(AdConsent consent) =>
        SDKManager.Instance.Firebase.Analytics.ApplyConsent(IsUnderGdpr(consent));

    internal static string? CurrentGameGuid()
    {
        string? guid = null;
        Guard("the provider of the game id threw", () => guid = GameGuidProvider?.Invoke());
        return AdText.NullIfEmpty(guid);
    }

    /// <summary>Runs a callback or bookkeeping step and logs its failure, which must not interrupt an ad.</summary>
    internal static void Guard(string failure, Action action) => Log.Guard($"[AppLovinMaxService] {failure}", action);

    internal static T CpmConfigOr<T>(string key, T fallback) where T : notnull
    {
        try { return Config.Get(key, fallback); }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"[AppLovinMaxService] CPM config '{key}' is unreadable; using '{fallback}'", exception));
            return fallback;
        }
    }

    internal static void SavePreference(string key, int value)
    {
        Preferences.SetInt(key, value);
        Preferences.Save();
    }

    void PollReachability(double now)
    {
        if (now < m_nextReachabilityPollAt) return;
        m_nextReachabilityPollAt = now + ReachabilityPollSeconds;
        bool wasReachable = m_lastReachable;
        ReadDeviceState();
        if (wasReachable || !m_lastReachable || m_reachabilityKickPending || Engine == null) return;
        m_reachabilityKickPending = true;
        m_queue.Schedule(ReachabilityKickSeconds, RefillAfterReachability);
    }

    void RefillAfterReachability()
    {
        m_reachabilityKickPending = false;
        Engine?.RefillAfterReachability();
    }

    void ReadDeviceState()
    {
        AdDeviceState.Refresh();
        m_lastReachable = Platform.Network.Reachability != Reachability.None;
    }

    void FollowRemoval()
    {
        if (AdsRemoved) HideBanner();
        else ShowBanner();

        // One millisecond extra, so that the wall clock has surely passed the end too.
        if (AdsRemovedRemainingMs > 0) m_queue.Schedule((AdsRemovedRemainingMs + 1) / 1000.0, ShowBanner);
    }

    void SaveAdsRemovedUntil(long untilMs) => Config.Set(AdsRemovedUntilKey, untilMs, ConfigFlags.Synced);

    void LoadAdRemoval()
    {
        AdsRemovedByPurchase = Preferences.GetInt(AdsRemovedKey) == 1;

        // Earlier versions kept the time among the preferences.
        if (!Preferences.Has(AdsRemovedUntilKey)) return;
        if (long.TryParse(Preferences.GetText(AdsRemovedUntilKey), out long older) && older > AdsRemovedUntilMs)
            SaveAdsRemovedUntil(older);
        Preferences.Delete(AdsRemovedUntilKey);
        Preferences.Save();
    }

    static bool HasIabPrivacyString(IAdSdk sdk)
    {
        bool hasOne = false;
        Guard("the privacy strings are unreadable", () => hasOne = s_iabPrivacyKeys.Any(sdk.HasPrivacyString));
        return hasOne;
    }

    bool IsUnderGdpr(AdConsent consent) => consent.Geography == ConsentGeography.Gdpr && !IsMisclassified(consent);

    static MaxCpmVariant Known(MaxCpmVariant variant) => Enum.IsDefined(variant) ? variant : MaxCpmVariant.A;

    void LoadAdminSettings()
    {
        if (Preferences.Has(AdminCpmVariantKey))
            m_debugAdmonEcpmScriptAtLaunch = m_debugAdmonEcpmVariants.ElementAtOrDefault((int)DebugCpmVariant);
    }

    void SwitchBanner(bool isOn)
    {
        if (isOn) ShowBanner();
        else HideBanner();
    }

    void TrackOrQueue(string name, Dictionary<string, string>? parameters)
    {
        try
        {
            if (!Config.Get(EventTrackingKnob, true)) return;
            if (Route.IsSdkInitialized) Sdk!.TrackEvent(name, parameters);
            else if (m_pendingTrackedEvents.Count < MaxPendingTrackedEvents) m_pendingTrackedEvents.Add((name, parameters));
        }
        catch (Exception exception)
        {
            Log.Warning($"[AppLovinMaxService] TrackEvent '{name}' failed: {exception.Message}");
        }
    }
}
