/*
 * Runs the ads through the ad floor SDK when the settings ask for it, and falls back to the direct
 * route when that can't start. TryInitializeAdsViaMetica sets the listener and starts the SDK,
 * whose answer reaches OnMeticaInitialized on the main thread and begins the loading. GiveUpMetica
 * closes the route for this run. MeticaListener maps units and ad data to the form of the direct
 * route and calls the same handlers. While some of their events are sent, m_meticaAd holds the
 * current ad, from which StampMediation adds details.
 */
namespace DorvoBrumo.Ads;

/// <summary>
/// The second route: the ad floor SDK stands between the game and the mediation SDK, and sets the floors itself.
/// </summary>
public sealed partial class AppLovinMaxService
{
    const string MeticaRoute = "metica";
    const string MeticaAppIdDefault = "dorvoBrumo";
    const string MeticaPluginVersion = "2.45.3";

    /// <summary>Settings of the build. Without a key the route stays off.</summary>
    [Authored] string m_meticaApiKey = "";
    [Authored] string m_maxSdkKey = "";

    /// <summary>The route was given up for this run.</summary>
    bool m_meticaUnavailable;

    bool m_meticaInitialized;
    /// <summary>
    /// Sent with the events of this route, and stays "pending" until the SDK has answered.
    /// </summary>
    string m_meticaGroup = "pending";

    /// <summary>The ad whose report is being sent.</summary>
    FloorAd? m_meticaAd;

    public bool MeticaEnabled { get; private set; }

    string MeticaApiKey => CpmConfigOr("metica_api_key", m_meticaApiKey);

    /// <summary>
    /// Once the route has been given up this stays false, whatever the settings say. A missing SDK
    /// or an empty key also rules the route out.
    /// </summary>
    bool WantsMetica =>
        !m_meticaUnavailable && AdSdks.Floor != null && CpmConfigOr("metica_enabled", false) && MeticaApiKey.Length > 0;

    /// <summary>
    /// This SDK sets the floors itself, so the engine may keep only one unit per format and no
    /// floor of its own. A null answer from the pinning means that nothing had to be trimmed, and
    /// then nothing is reported.
    /// </summary>
    void PinEngineForMetica(MaxCpmEngine engine)
    {
        engine.EnsurePolicyResolved();
        if (engine.PinToPrimaryUnitUnfloored() is not { } trimmed) return;
        Log.Error($"[AppLovinMaxService] metica arm was served a non-compliant admon script (variant={engine.Variant} "
            + $"source={engine.ScriptSource}); pinned to one unit per format, unfloored — trimmed: {trimmed}");
        Send(new CpmHealAnalyticsEvent("METICA_POLICY_PINNED", $"variant={engine.Variant} trimmed={trimmed}", m_lastReachable));
    }

    /// <returns>False if this run has to take the direct route.</returns>
    bool TryInitializeAdsViaMetica()
    {
        // The mediation SDK is already starting on its own, so the floor SDK can no longer be put
        // in front of it.
        if (m_maxInitStarted)
        {
            Log.Warning("[AppLovinMaxService] metica arm after an early MAX init — MAX stack this session");
            return GiveUpMetica("fallback_max_early_init");
        }

        var sdk = AdSdks.Floor!;
        try
        {
            // Set before Initialize, so that no early callback is lost.
            sdk.Listener = new MeticaListener(this);
            sdk.IsLogging = ApplicationUtility.IsSandbox;
            string? userId = Config.Get<string>(UserIdKey);
            if (string.IsNullOrEmpty(userId))
            {
                Log.Error("[AppLovinMaxService] metica init without a Firebase user id — the fetch gate should make this "
                    + "impossible; Metica will mint its own id for this user");
            }

            sdk.Initialize(MeticaApiKey, CpmConfigOr("metica_app_id", MeticaAppIdDefault), userId,
                CpmConfigOr("max_sdk_key", m_maxSdkKey), response => OnMainThread(() => OnMeticaInitialized(sdk, response)));
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException("[AppLovinMaxService] Metica init threw before MAX was touched — this "
                + "session runs the MAX-owned stack instead", exception));
            // Detached so that an SDK that got halfway through its start can't report into the
            // direct route.
            sdk.Listener = null;
            return GiveUpMetica("fallback_max");
        }
    }

    bool GiveUpMetica(string status)
    {
        Send(new MeticaInitAnalyticsEvent(status, null, false, null, MeticaPluginVersion));
        // Set before the controller is configured again, so that WantsMetica is already false if
        // it is asked. The result is false for the caller to pass on.
        m_meticaUnavailable = true;
        ConfigureCpmController();
        return false;
    }

    void OnMeticaInitialized(IAdFloorSdk sdk, FloorSdkResponse? response)
    {
        m_meticaInitialized = true;
        // Guarded apart from StartLoading, so that a failure in the bookkeeping doesn't leave the
        // run without ads.
        Guard("Metica init bookkeeping threw", () => RecordMeticaInitialized(sdk, response));
        StartLoading();
    }

    void RecordMeticaInitialized(IAdFloorSdk sdk, FloorSdkResponse? response)
    {
        string group = response?.UserGroup ?? "unknown";
        bool isForced = response?.IsForcedHoldout ?? false;
        // A forced holdout hides the group: "Trial" becomes "trial", but "forced_holdout" when the
        // flag is set. Without a response the group is "unknown".
        m_meticaGroup = isForced ? "forced_holdout" : group.ToLowerInvariant();
        var consent = new AdConsent(ConsentGeography.Unknown, null, "unknown");
        // If reading the consent throws, the unknown consent from above stays in use and the
        // recording goes on.
        Guard("Metica MAX pass-through read failed", () => consent = sdk.Consent);
        RecordSdkStart(consent);
        Send(new MeticaInitAnalyticsEvent("initialized", group, isForced, response?.UserId, sdk.Version));
        ApplyFirebaseConsent(consent);
    }

    void StampMediation(AnalyticsEvent evt)
    {
        evt.AddParameter(new("mediation", MeticaEnabled ? MeticaRoute : "max"));
        if (!MeticaEnabled) return;
        evt.AddParameter(new("metica_group", m_meticaGroup));
        // Details are added only while WithMeticaAd holds an ad. Missing numbers are sent as -1
        // and missing texts as empty, so the set of parameters stays the same.
        if (m_meticaAd is not { } ad) return;
        evt.AddParameter(new("metica_ad_unit", ad.AdUnit ?? ""));
        evt.AddParameter(new("metica_ad_format", ad.Format ?? ""));
        evt.AddParameter(new("metica_bid_floor", ad.BidFloor ?? -1));
        evt.AddParameter(new("metica_latency_ms", ad.LatencyMs ?? -1));
        evt.AddParameter(new("metica_network_placement", ad.NetworkPlacement ?? ""));
    }

    /// <summary>Translates the callbacks of the ad floor SDK into those of the mediation SDK.</summary>
    sealed class MeticaListener(AppLovinMaxService ads) : IAdListener<FloorAd>
    {
        public void OnLoaded(AdKind kind, string? unit, FloorAd? ad, bool isExpiredReload) =>
            Post(kind, unit, ad, (mapped, info) => WithMeticaAd(ad, () => ads.OnAdLoaded(kind, mapped, info, false)));

        /// <summary>
        /// A failed load has no ad, so the unit comes from the callback alone.
        /// </summary>
        public void OnLoadFailed(AdKind kind, string? unit, AdError? error) =>
            Post(kind, unit, null, (mapped, _) => ads.OnAdLoadFailed(kind, mapped, Plain(error)));

        public void OnDisplayed(AdKind kind, string? unit, FloorAd? ad) =>
            Post(kind, unit, ad, (mapped, info) => WithMeticaAd(ad, () => ads.OnAdDisplayed(kind, mapped, info)));

        public void OnDisplayFailed(AdKind kind, string? unit, FloorAd? ad, AdError? error) =>
            Post(kind, unit, ad, (mapped, info) => ads.OnAdDisplayFailed(kind, mapped, info, Plain(error)));

        public void OnClicked(AdKind kind) => ads.OnMainThread(() => ads.OnAdClicked(kind));

        public void OnRewardEarned() => ads.OnMainThread(ads.OnRewardEarned);

        public void OnHidden(AdKind kind, string? unit, FloorAd? ad) =>
            Post(kind, unit, ad, (mapped, info) => ads.OnAdHidden(kind, mapped, info));

        public void OnRevenuePaid(AdKind kind, string? unit, FloorAd? ad) => ads.OnMainThread(() =>
        {
            // Revenue without ad data is dropped here, as there is no amount to map.
            if (ad == null) return;

            // This SDK may report the revenue of a rewarded ad as that of an interstitial.
            if (kind == AdKind.Interstitial && ads.m_rewardCallback != null) kind = AdKind.Rewarded;
            string format = AdInfo.FormatOf(kind);
            // A banner has no mapped unit and is reported under m_bannerUnit below. The other
            // formats are mapped, so that their revenue is booked under a unit that the game
            // knows.
            string? mapped = kind == AdKind.Banner ? null : MapUnit(kind, ad.AdUnit ?? unit);
            var info = FloorAd.ToAdInfo(ad, mapped, format, mapped != null ? format : null);
            WithMeticaAd(ad, () => ads.OnAdRevenuePaid(kind, mapped ?? ads.m_bannerUnit, info));
        });

        static AdError? Plain(AdError? error) => error == null ? null : new(error.Code, error.Message);

        void Post(AdKind kind, string? unit, FloorAd? ad, Action<string, AdInfo> handle) => ads.OnMainThread(() =>
        {
            // The ad's own unit comes first, then the one from the callback. A unit that m_cpm
            // owns stays as it is; any other becomes the first configured unit of the format, so
            // that the handlers can match it. This needs m_cpm to be set.
            string mapped = MapUnit(kind, AdText.NullIfEmpty(ad?.AdUnit) ?? unit);
            handle(mapped, FloorAd.ToAdInfo(ad, mapped, AdInfo.FormatOf(kind)));
        });

        /// <summary>The SDK loads units of its own in place of the one that it was asked for.</summary>
        string MapUnit(AdKind kind, string? reported) =>
            ads.m_cpm!.Owns(kind, reported)
                ? reported!
                : (kind == AdKind.Rewarded ? ads.m_rewardedUnits : ads.m_interstitialUnits)[0];

        /// <summary>
        /// Callers run on the main thread, so one field is enough. It is cleared even if sending
        /// throws, or the next event would carry the details of this ad.
        /// </summary>
        void WithMeticaAd(FloorAd? ad, Action send)
        {
            ads.m_meticaAd = ad;
            try { send(); }
            finally { ads.m_meticaAd = null; }
        }
    }
}
