using DorvoBrumo.Backend;
using Engine.Device;
using Engine.Loop;
using static DorvoBrumo.Ads.AppLovinMaxService;

namespace DorvoBrumo.Ads;

/// <summary>
/// Starts the SDK and the loading engine, once tracking is decided and the server has answered. There are two routes: the
/// mediation SDK alone, or the ad floor SDK (Metica) between the game and it, which sets the floors itself.
/// </summary>
sealed class AdRoute(AppLovinMaxService ads, AdShows shows, MainThreadQueue queue)
{
    public const string PlatformName = "android";
    public const string AdEcpmMeasuredKey = "ad_ecpm_measured_v1";
    public const string CountryKey = "ads_country";

    const string UserIdKey = BackendService.FirebaseUserIdKey;
    const string MeticaName = "metica";
    const string MeticaAppIdDefault = "dorvoBrumo";
    const string MeticaPluginVersion = "2.45.3";
    const float ConfigFailOpenSeconds = 20;

    /// <summary>Caps a frame's duration while waiting for the settings: the program may have been paused.</summary>
    const float LongestCountedFrame = 2;

    static readonly string[] s_unitSuffixes = ["", "_b", "_c"];

    AdRouteSettings m_settings = null!;
    bool m_maxInitStarted;

    /// <summary>The SDK's result from an early start, kept until the engine exists.</summary>
    AdConsent? m_maxInitConfig;

    bool m_maxStackReady;
    bool m_maxInitDelivered;

    /// <summary>The route was given up for this run.</summary>
    bool m_meticaUnavailable;

    bool m_meticaInitialized;
    string m_meticaGroup = "pending";

    public string[] InterstitialUnits { get; private set; } = [];

    public string[] RewardedUnits { get; private set; } = [];

    public string BannerUnit { get; private set; } = "";

    /// <summary>Null until the server's settings have come.</summary>
    public MaxCpmEngine? Engine { get; private set; }

    public bool IsMetica { get; private set; }

    public bool AdsInitialized { get; private set; }

    /// <summary>The ad whose report is being sent.</summary>
    public FloorAd? ReportedFloorAd { get; set; }

    /// <summary>The SDK of this run's route.</summary>
    public IAdSdk? Sdk => IsMetica ? AdSdks.Floor : AdSdks.Mediation;

    public bool IsSdkInitialized => IsMetica ? m_meticaInitialized : m_maxInitDelivered && Mediation.IsInitialized;

    /// <summary>The SDK has started, whether or not its answer was taken.</summary>
    public bool HasSdkStarted => IsMetica ? m_meticaInitialized : AdSdks.Mediation is { IsInitialized: true };

    static IAdMediation Mediation => AdSdks.Mediation!;

    static BackendRemoteConfig? RemoteConfig => BackendService.Instance.RemoteConfig;

    string MeticaApiKey => CpmConfigOr("metica_api_key", m_settings.MeticaApiKey);

    bool WantsMetica =>
        !m_meticaUnavailable && AdSdks.Floor != null && CpmConfigOr("metica_enabled", false) && MeticaApiKey.Length > 0;

    public void Start(AdRouteSettings settings)
    {
        m_settings = settings;
        AnalyticsManager.TalvenIdReloaded += OnTalvenIdReloaded;
        SDKManager.PostATT += OnPostATT;
        WhenAdsConfigReady(ads.InitializeScripts).Forget();
        if (SDKManager.AttResolved) OnPostATT(SDKManager.AttGranted);
        else if (ApplicationUtility.IsAndroid) StartMaxEarly();
    }

    public void Stop()
    {
        AnalyticsManager.TalvenIdReloaded -= OnTalvenIdReloaded;
        SDKManager.PostATT -= OnPostATT;
        Engine?.Stop();
        AdSdks.Floor?.Listener = null;
        if (AdsInitialized) Config.RemoveListener<string>(UserIdKey, OnFirebaseUserId);
    }

    /// <summary>How far the start has come, for a report.</summary>
    public string DescribeStart()
    {
        return $"bmReady={Flag(RemoteConfig?.IsReady)} bmFetched={Flag(RemoteConfig?.HasFetched)} "
            + $"adsInit={AdsInitialized} maxInit={IsSdkInitialized}";

        static string Flag(bool? value) => value switch { true => "1", false => "0", null => "na" };
    }

    /// <summary>Adds which route an ad event has come by.</summary>
    public void StampMediation(AnalyticsEvent evt)
    {
        evt.AddParameter(new("mediation", IsMetica ? MeticaName : "max"));
        if (!IsMetica) return;
        evt.AddParameter(new("metica_group", m_meticaGroup));
        if (ReportedFloorAd is not { } ad) return;
        evt.AddParameter(new("metica_ad_unit", ad.AdUnit ?? ""));
        evt.AddParameter(new("metica_ad_format", ad.Format ?? ""));
        evt.AddParameter(new("metica_bid_floor", ad.BidFloor ?? -1));
        evt.AddParameter(new("metica_latency_ms", ad.LatencyMs ?? -1));
        evt.AddParameter(new("metica_network_placement", ad.NetworkPlacement ?? ""));
    }

    static string[] ReadUnits(string key, List<string> defaults) =>
        [.. s_unitSuffixes.Select(
            (suffix, i) => CpmConfigOr($"{key}{suffix}_{PlatformName}", defaults.ElementAtOrDefault(i) ?? ""))];

    void OnPostATT(bool trackingGranted)
    {
        StartMaxEarly();
        WhenAdsConfigReady(InitializeAds).Forget();
    }

    /// <summary>Waits for the warm-up, too: the first script would otherwise hold the main thread for half a second.</summary>
    async Promise WhenAdsConfigReady(Action callback)
    {
        for (float waited = 0; !ads.AreScriptsWarmedUp || AwaitsServer() && waited < ConfigFailOpenSeconds;)
        {
            await Promise.NextFrame();
            waited += Math.Min(Time.UnscaledDelta, LongestCountedFrame);
        }

        callback();

        static bool AwaitsServer() => RemoteConfig is { HasFetched: false } && BackendService.Instance.IsConfigured;
    }

    /// <summary>The SDK takes seconds to start, which it can do while the settings are fetched.</summary>
    void StartMaxEarly()
    {
        if (m_maxInitStarted || AdsInitialized || WantsMetica) return;
        try
        {
            OnFirebaseUserId(null, Config.Get<string>(UserIdKey));
            BeginMaxInit();
        }
        catch (Exception exception)
        {
            m_maxInitStarted = false;
            Log.Exception(exception);
        }
    }

    void BeginMaxInit()
    {
        m_maxInitStarted = true;
        Mediation.Initialize(consent => queue.Post(() =>
        {
            m_maxInitConfig = consent;
            TryDeliverMaxInit();
        }));
    }

    void InitializeAds()
    {
        ads.InitializeScripts();
        bool isFirst = !AdsInitialized;
        AdsInitialized = true;
        ConfigureCpmController();
        if (!isFirst)
        {
            if (IsSdkInitialized) Engine!.Start();
        }
        else if (!IsMetica || !TryInitializeAdsViaMetica())
        {
            InitializeAdsViaMax();
        }
    }

    void InitializeAdsViaMax()
    {
        Mediation.Listener = new MaxListener(queue, shows);
        Config.AddListener<string>(UserIdKey, OnFirebaseUserId);
        Engine!.EnsurePolicyResolved();
        if (Engine.ControlledUnits() is { Count: > 0 } units)
            Mediation.SetExtraParameter("disable_b2b_ad_unit_ids", string.Join(',', units));
        m_maxStackReady = true;
        if (m_maxInitStarted) TryDeliverMaxInit();
        else BeginMaxInit();
    }

    void TryDeliverMaxInit()
    {
        if (!m_maxStackReady || m_maxInitConfig == null || m_maxInitDelivered) return;
        m_maxInitDelivered = true;
        RecordSdkStart(m_maxInitConfig);
        ads.ApplyFirebaseConsent(m_maxInitConfig);
        StartLoading();
    }

    void RecordSdkStart(AdConsent consent)
    {
        ads.FlushPendingTrackedEvents();
        bool isMisclassified = ads.IsMisclassified(consent);
        if (isMisclassified) Sdk!.SetUserConsent(true);
        if (!string.IsNullOrEmpty(consent.CountryCode)) Config.Set(CountryKey, consent.CountryCode);
        shows.Send(new AdsInitAnalyticsEvent(consent, "n/a", isMisclassified));
    }

    void StartLoading()
    {
        Engine!.Start();
        ads.ShowBanner();
    }

    void ConfigureCpmController()
    {
        InterstitialUnits = ReadUnits("interstitial_ad_unit", m_settings.InterstitialUnits);
        RewardedUnits = ReadUnits("rewarded_ad_unit", m_settings.RewardedUnits);
        BannerUnit = CpmConfigOr($"banner_ad_unit_{PlatformName}", m_settings.BannerUnit);
        IsMetica = WantsMetica;
        Engine?.Stop();
        Engine = new MaxCpmEngine(
            () => ads.FloorRuntime, useScript: !IsMetica && ads.DebugCpmEngineEnabled,
            () => ads.BuildScriptContext(shows.LastInterstitial),
            InterstitialUnits[0], RewardedUnits[0], Sdk!, static () => Time.SinceStart, queue.Schedule,
            static exception => Log.Exception(exception), ads.OnCpmTrace, IsMetica ? MeticaName : "disabled");
        if (IsMetica) PinEngineForMetica(Engine);
        if (Preferences.GetInt(AdEcpmMeasuredKey) == 0) Engine.MeasureFirstInterstitial(ads.OnAdEcpmMeasured);
    }

    void OnFirebaseUserId(string? previous, string? current)
    {
        if (!string.IsNullOrEmpty(current) && !IsMetica) Mediation.SetUserId(current);
    }

    void OnTalvenIdReloaded(string id)
    {
        if (Mediation.IsInitialized) OnFirebaseUserId(null, Config.Get<string>(UserIdKey));
    }

    void PinEngineForMetica(MaxCpmEngine engine)
    {
        engine.EnsurePolicyResolved();
        if (engine.PinToPrimaryUnitUnfloored() is not { } trimmed) return;
        Log.Error($"[AppLovinMaxService] metica arm was served a non-compliant admon script (variant={engine.Variant} "
            + $"source={engine.ScriptSource}); pinned to one unit per format, unfloored — trimmed: {trimmed}");
        string detail = $"variant={engine.Variant} trimmed={trimmed}";
        shows.Send(new CpmHealAnalyticsEvent("METICA_POLICY_PINNED", detail, ads.IsReachable));
    }

    /// <returns>False if this run has to take the direct route.</returns>
    bool TryInitializeAdsViaMetica()
    {
        if (m_maxInitStarted)
        {
            Log.Warning("[AppLovinMaxService] metica arm after an early MAX init — MAX stack this session");
            return GiveUpMetica("fallback_max_early_init");
        }

        var sdk = AdSdks.Floor!;
        try
        {
            sdk.Listener = new MeticaListener(queue, shows, this);
            sdk.IsLogging = ApplicationUtility.IsSandbox;
            string? userId = Config.Get<string>(UserIdKey);
            if (string.IsNullOrEmpty(userId))
            {
                Log.Error("[AppLovinMaxService] metica init without a Firebase user id — the fetch gate should make this "
                    + "impossible; Metica will mint its own id for this user");
            }

            sdk.Initialize(MeticaApiKey, CpmConfigOr("metica_app_id", MeticaAppIdDefault), userId,
                CpmConfigOr("max_sdk_key", m_settings.MaxSdkKey), response => queue.Post(() => OnMeticaInitialized(sdk, response)));
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[AppLovinMaxService] Metica init threw before MAX was touched — this "
                + "session runs the MAX-owned stack instead", exception));
            sdk.Listener = null;
            return GiveUpMetica("fallback_max");
        }
    }

    bool GiveUpMetica(string status)
    {
        shows.Send(new MeticaInitAnalyticsEvent(status, null, false, null, MeticaPluginVersion));
        m_meticaUnavailable = true;
        ConfigureCpmController();
        return false;
    }

    void OnMeticaInitialized(IAdFloorSdk sdk, FloorSdkResponse? response)
    {
        m_meticaInitialized = true;
        Guard("Metica init bookkeeping threw", () => RecordMeticaInitialized(sdk, response));
        StartLoading();
    }

    void RecordMeticaInitialized(IAdFloorSdk sdk, FloorSdkResponse? response)
    {
        string group = response?.UserGroup ?? "unknown";
        bool isForced = response?.IsForcedHoldout ?? false;
        m_meticaGroup = isForced ? "forced_holdout" : group.ToLowerInvariant();
        var consent = new AdConsent(ConsentGeography.Unknown, null, "unknown");
        Guard("Metica MAX pass-through read failed", () => consent = sdk.Consent);
        RecordSdkStart(consent);
        shows.Send(new MeticaInitAnalyticsEvent("initialized", group, isForced, response?.UserId, sdk.Version));
        ads.ApplyFirebaseConsent(consent);
    }
}

/// <summary>Settings of the build. The server can name other units. Without a key the Metica route stays off.</summary>
/// <param name="InterstitialUnits">Units A, B and C.</param>
sealed record AdRouteSettings(
    List<string> InterstitialUnits, List<string> RewardedUnits, string BannerUnit, string MeticaApiKey, string MaxSdkKey);
