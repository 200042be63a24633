/*
 * Brings ads up along two paths that may finish in either order: the SDK's own initialization,
 * which can begin early, and the setup of units, policy and loading engine, which waits for the
 * script warm-up and the settings. TryDeliverMaxInit joins them and starts loading once both are
 * done. When Metica is wanted, the early start is skipped and that route is tried first.
 * InitializeAds can run again after a later tracking decision; it then builds a new loading engine
 * without initializing the SDK a second time.
 */
using DorvoBrumo.Backend;
using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.Ads;

/// <summary>Starts the mediation SDK and the loading engine, once tracking is decided and the server has answered.</summary>
public sealed partial class AppLovinMaxService
{
    const string UserIdKey = "firebase_user_id";
    const string CountryKey = "ads_country";
    const string AdEcpmMeasuredKey = "ad_ecpm_measured_v1";
    const float ConfigFailOpenSeconds = 20;

    /// <summary>Caps a frame's duration while waiting for the settings: the program may have been paused.</summary>
    const float LongestCountedFrame = 2;

    static readonly string[] s_unitSuffixes = ["", "_b", "_c"];

    /// <summary>Units A, B and C of this build; the server can name others.</summary>
    [Authored] List<string> m_defaultInterstitialUnits = [];
    [Authored] List<string> m_defaultRewardedUnits = [];
    [Authored] string m_defaultBannerUnit = "";

    string[] m_interstitialUnits = [];
    string[] m_rewardedUnits = [];
    string m_bannerUnit = "";
    MaxCpmEngine? m_cpm;

    /// <summary>
    /// Tells InitializeAdsViaMax whether an initialization is already under way; cleared again if
    /// the early start throws.
    /// </summary>
    bool m_maxInitStarted;

    /// <summary>The SDK's result from an early start, kept until the engine exists.</summary>
    AdConsent? m_maxInitConfig;

    /// <summary>
    /// The listener and the loading policy are in place, so the SDK's result may be acted on.
    /// </summary>
    bool m_maxStackReady;
    bool m_maxInitDelivered;

    public bool AdsInitialized { get; private set; }

    static IAdMediation Mediation => AdSdks.Mediation!;

    static BackendRemoteConfig? RemoteConfig => BackendService.Instance.RemoteConfig;

    /// <summary>The SDK of this run's route.</summary>
    IAdSdk? Sdk => MeticaEnabled ? AdSdks.Floor : AdSdks.Mediation;

    bool AdsSdkInitialized => MeticaEnabled ? m_meticaInitialized : m_maxInitDelivered && Mediation.IsInitialized;

    /// <summary>
    /// Gives one entry per suffix, empty if neither the server nor the build names a unit, so index
    /// 0 always exists. The second interstitial key is "interstitial_ad_unit_b_" plus the platform
    /// name, with the second authored unit as its default.
    /// </summary>
    static string[] ReadUnits(string key, List<string> defaults) =>
        [.. s_unitSuffixes.Select(
            (suffix, i) => CpmConfigOr($"{key}{suffix}_{PlatformName}", defaults.ElementAtOrDefault(i) ?? ""))];

    void BeginStart()
    {
        AnalyticsManager.TalvenIdReloaded += OnTalvenIdReloaded;
        SDKManager.PostATT += OnPostATT;
        WhenAdsConfigReady(InitializeJsRuntimes).Forget();
        // If tracking is already decided, the handler is called directly. Otherwise only Android
        // starts the SDK now; other platforms wait for PostATT.
        if (SDKManager.AttResolved) OnPostATT(SDKManager.AttGranted);
        else if (ApplicationUtility.IsAndroid) StartMaxEarly();
    }

    void OnPostATT(bool trackingGranted)
    {
        StartMaxEarly();
        WhenAdsConfigReady(InitializeAds).Forget();
    }

    /// <summary>Waits for the warm-up, too: the first script would otherwise hold the main thread for half a second.</summary>
    async Promise WhenAdsConfigReady(Action callback)
    {
        // The time limit applies only to the server; the warm-up is awaited however long it takes,
        // so WarmUpScripts must have been called. Time spent on the warm-up counts towards the 20
        // seconds.
        for (float waited = 0; !IsWarmedUp || AwaitsServer() && waited < ConfigFailOpenSeconds;)
        {
            await Promise.NextFrame();
            // A pause of 30 seconds uses up only 2 of the 20.
            waited += Math.Min(Time.UnscaledDelta, LongestCountedFrame);
        }

        callback();

        // Nothing to wait for if the backend isn't configured or has no remote config.
        static bool AwaitsServer() => RemoteConfig is { HasFetched: false } && BackendService.Instance.IsConfigured;
    }

    /// <summary>The SDK takes seconds to start, which it can do while the settings are fetched.</summary>
    void StartMaxEarly()
    {
        if (m_maxInitStarted || AdsInitialized || WantsMetica) return;
        try
        {
            // The user ID is handed over before the SDK initializes.
            OnFirebaseUserId(null, Config.Get<string>(UserIdKey));
            BeginMaxInit();
        }
        catch (Exception exception)
        {
            // Lets InitializeAdsViaMax try again later.
            m_maxInitStarted = false;
            Log.Exception(exception);
        }
    }

    void BeginMaxInit()
    {
        m_maxInitStarted = true;
        Mediation.Initialize(consent => OnMainThread(() =>
        {
            m_maxInitConfig = consent;
            TryDeliverMaxInit();
        }));
    }

    void InitializeAds()
    {
        InitializeJsRuntimes();
        bool isFirst = !AdsInitialized;
        AdsInitialized = true;
        ConfigureCpmController();
        if (!isFirst)
        {
            // If the SDK isn't up yet, TryDeliverMaxInit starts the new engine when the result
            // arrives.
            if (AdsSdkInitialized) m_cpm!.Start();
        }
        else if (!MeticaEnabled || !TryInitializeAdsViaMetica())
        {
            InitializeAdsViaMax();
        }
    }

    void InitializeAdsViaMax()
    {
        Mediation.Listener = new MaxListener(this);
        Config.AddListener<string>(UserIdKey, OnFirebaseUserId);
        m_cpm!.EnsurePolicyResolved();
        if (m_cpm.ControlledUnits() is { Count: > 0 } units)
            Mediation.SetExtraParameter("disable_b2b_ad_unit_ids", string.Join(',', units));
        // Set only after the listener, the policy and the extra parameter, because from here on a
        // result that came early is delivered.
        m_maxStackReady = true;
        if (m_maxInitStarted) TryDeliverMaxInit();
        else BeginMaxInit();
    }

    void TryDeliverMaxInit()
    {
        // Called from both paths; whichever comes last passes this check, and the flag below keeps
        // the delivery to a single time.
        if (!m_maxStackReady || m_maxInitConfig == null || m_maxInitDelivered) return;
        m_maxInitDelivered = true;
        RecordSdkStart(m_maxInitConfig);
        ApplyFirebaseConsent(m_maxInitConfig);
        StartLoading();
    }

    void RecordSdkStart(AdConsent consent)
    {
        FlushPendingTrackedEvents();
        bool isMisclassified = IsMisclassified(consent);
        // The SDK applies GDPR rules to these players although the authored list exempts them, so
        // consent is set on their behalf.
        if (isMisclassified) Sdk!.SetUserConsent(true);
        // An empty code leaves the last known country in place for the scripts.
        if (!string.IsNullOrEmpty(consent.CountryCode)) Config.Set(CountryKey, consent.CountryCode);
        Send(new AdsInitAnalyticsEvent(consent, "n/a", isMisclassified));
    }

    void StartLoading()
    {
        m_cpm!.Start();
        ShowBanner();
    }

    void ConfigureCpmController()
    {
        m_interstitialUnits = ReadUnits("interstitial_ad_unit", m_defaultInterstitialUnits);
        m_rewardedUnits = ReadUnits("rewarded_ad_unit", m_defaultRewardedUnits);
        m_bannerUnit = CpmConfigOr($"banner_ad_unit_{PlatformName}", m_defaultBannerUnit);
        // Must be set before the engine is created: Sdk, the use of the script and the route all
        // depend on it.
        MeticaEnabled = WantsMetica;
        // The engine of an earlier run must not go on loading beside its replacement.
        m_cpm?.Stop();
        m_cpm = new MaxCpmEngine(
            () => m_admonEcpmRuntime, useScript: !MeticaEnabled && DebugCpmEngineEnabled,
            () => BuildDecisionContext(new(m_pendingShowLevel, 0, m_pendingShowPlacement ?? "cpm_load")),
            m_interstitialUnits[0], m_rewardedUnits[0], Sdk!, static () => Time.SinceStart, ScheduleOnMainThread,
            static exception => Log.Exception(exception), OnCpmTrace, MeticaEnabled ? MeticaRoute : "disabled");
        if (MeticaEnabled) PinEngineForMetica(m_cpm);
        if (Preferences.GetInt(AdEcpmMeasuredKey) == 0) m_cpm.MeasureFirstInterstitial(OnAdEcpmMeasured);
    }

    void OnFirebaseUserId(string? previous, string? current)
    {
        // Empty IDs are ignored, as are all IDs on the Metica route.
        if (!string.IsNullOrEmpty(current) && !MeticaEnabled) Mediation.SetUserId(current);
    }

    void OnTalvenIdReloaded(string id)
    {
        // Before initialization there is nothing to update, since StartMaxEarly reads the stored
        // ID itself.
        if (Mediation.IsInitialized) OnFirebaseUserId(null, Config.Get<string>(UserIdKey));
    }
}
