/*
 * Turns the callbacks of the SDK into statistics, analytics events, calls to m_cpm and the end of
 * a show. MaxListener brings each callback to the main thread, fills in a missing unit and calls
 * the matching handler; MeticaListener calls the same handlers on the other route. Loading and
 * displaying only record what happened, while a hidden ad and a failed display go through
 * FinishShow, which reports first and then completes. Once a show is complete, AttemptOf no longer
 * finds it.
 */
namespace DorvoBrumo.Ads;

/// <summary>The SDK's callbacks, on the main thread and in the same form for both routes.</summary>
public sealed partial class AppLovinMaxService
{
    MaxReporter m_adRevenueReporter = null!;

    void OnAdLoaded(AdKind kind, string? unit, AdInfo ad, bool isExpiredReload)
    {
        if (!string.IsNullOrEmpty(unit)) m_loadedAds[unit] = new(ad.Network, ad.CreativeId, ad.Revenue, NowMs);
        Send(new AdLoadedAnalyticsEvent(AdText.TypeOf(kind), unit, ad, isExpiredReload));
        m_cpm?.OnLoaded(kind, unit, ad.Revenue, ad.RevenuePrecision, ad.Network);
    }

    /// <summary>
    /// A failure without an error object is passed to m_cpm with the code -1.
    /// </summary>
    void OnAdLoadFailed(AdKind kind, string? unit, AdError? error)
    {
        Send(new AdLoadFailedAnalyticsEvent(AdText.TypeOf(kind), unit, error));
        m_cpm?.OnLoadFailed(kind, unit, error?.Code ?? -1, error?.Message);
    }

    void OnAdDisplayed(AdKind kind, string? unit, AdInfo ad)
    {
        var substitute = kind == AdKind.Interstitial ? m_substitute : null;
        var counted = CountedKind(kind);
        // OnRewardEarned ignores a substitute, so the display of the interstitial is what grants
        // its reward.
        m_rewardGranted |= substitute != null;
        LastRewardedWasDisplayed |= counted == AdKind.Rewarded;
        WatchdogOf(kind).MarkDisplayed();
        m_cpm?.OnDisplayed(kind, unit, ad.CreativeId);
        if (counted == AdKind.Rewarded) m_rewardedStats.AddDisplay(0, m_rewardPlacement, unit, ad);
        else m_interStats.AddDisplay(m_pendingShowLevel, AdText.NullIfEmpty(m_pendingShowPlacement) ?? ad.Placement, unit, ad);

        var shown = new AdShownAnalyticsEvent(AdText.TypeOf(counted), PlacementOf(kind, ad), ad);
        substitute?.Mark(shown, withEcpm: true);
        Send(shown);
        TrackGameEvent("ad_view", "type", AdText.TypeOf(counted));
    }

    void OnAdClicked(AdKind kind)
    {
        AttemptOf(kind)?.MarkClicked();
        TrackGameEvent("ad_clicked", "type", AdText.TypeOf(CountedKind(kind)));
    }

    /// <summary>
    /// Counts only while a rewarded attempt is open. A report after the end, or during a
    /// substitute, finds none and changes nothing.
    /// </summary>
    void OnRewardEarned() => m_rewardGranted |= AttemptOf(AdKind.Rewarded) != null;

    void OnAdDisplayFailed(AdKind kind, string? unit, AdInfo ad, AdError? error) =>
        FinishShow(kind, unit, attempt => EndAsFailed(attempt, PlacementOf(kind, ad), ad.Network, error, SdkCallback));

    void OnAdHidden(AdKind kind, string? unit, AdInfo ad) => FinishShow(kind, unit, attempt =>
    {
        // The grant is settled first, because EndAsHidden puts the source of the reward and the
        // fallback mark into its event.
        if (kind == AdKind.Rewarded) ApplyFallbackGrant(ad.Network);
        StatsOf(CountedKind(kind)).AddEnd(NowMs);
        EndAsHidden(attempt, PlacementOf(kind, ad), ad.Network, SdkCallback);
    });

    /// <summary>
    /// The caller's callback runs even if something here throws. A show that has timed out is reported only to the engine.
    /// </summary>
    void FinishShow(AdKind kind, string? unit, Action<AdAttempt> report)
    {
        // Read once and before the report, since the finally block must judge by the attempt that
        // was open on entry. Without one, only m_cpm hears of the callback and no caller's
        // callback runs.
        var attempt = AttemptOf(kind);
        try
        {
            if (attempt != null) report(attempt);
            m_cpm?.OnFinished(kind, unit);
        }
        finally
        {
            if (attempt != null) Complete(kind);
        }
    }

    void OnAdRevenuePaid(AdKind kind, string? unit, AdInfo? ad)
    {
        unit ??= "";
        // Looked up by unit, not in m_substitute, which is cleared when the show completes.
        // Revenue that arrives after the close is therefore still counted as rewarded.
        var substitute = kind == AdKind.Interstitial ? m_substituteByUnit.GetValueOrDefault(unit) : null;
        string? placement = kind switch
        {
            AdKind.Interstitial => m_pendingShowPlacement,
            AdKind.Rewarded => m_rewardPlacement,
            _ => null,
        };
        m_adRevenueReporter.Report(ad, placement, unit, substitute?.Reason);
        // Banner revenue and a callback without ad data go to the reporter only, as neither
        // belongs in the statistics of the two full-screen formats.
        if (ad != null && kind != AdKind.Banner) StatsOf(substitute != null ? AdKind.Rewarded : kind).AddRevenue(unit, ad);
    }

    /// <summary>
    /// A rewarded ad keeps the placement of its request. For other formats the SDK's placement
    /// comes first, and the pending one fills in when that is empty.
    /// </summary>
    string? PlacementOf(AdKind kind, AdInfo ad) =>
        kind == AdKind.Rewarded ? m_rewardPlacement : AdText.NullIfEmpty(ad.Placement) ?? m_pendingShowPlacement;

    /// <summary>Brings the callbacks of the mediation SDK to the main thread.</summary>
    sealed class MaxListener(AppLovinMaxService ads) : IAdListener<AdInfo>
    {
        /// <summary>
        /// Missing ad data becomes an empty AdInfo, so the handler needs no null check.
        /// OnRevenuePaid alone passes null on, and its handler checks for it.
        /// </summary>
        public void OnLoaded(AdKind kind, string? unit, AdInfo? ad, bool isExpiredReload) =>
            ads.OnMainThread(() => ads.OnAdLoaded(kind, UnitOf(unit, ad), ad ?? new(), isExpiredReload));

        public void OnLoadFailed(AdKind kind, string? unit, AdError? error) =>
            ads.OnMainThread(() => ads.OnAdLoadFailed(kind, AdText.NullIfEmpty(unit), error));

        public void OnDisplayed(AdKind kind, string? unit, AdInfo? ad) =>
            ads.OnMainThread(() => ads.OnAdDisplayed(kind, UnitOf(unit, ad), ad ?? new()));

        public void OnDisplayFailed(AdKind kind, string? unit, AdInfo? ad, AdError? error) =>
            ads.OnMainThread(() => ads.OnAdDisplayFailed(kind, UnitOf(unit, ad), ad ?? new(), error));

        public void OnClicked(AdKind kind) => ads.OnMainThread(() => ads.OnAdClicked(kind));

        public void OnRewardEarned() => ads.OnMainThread(ads.OnRewardEarned);

        public void OnHidden(AdKind kind, string? unit, AdInfo? ad) =>
            ads.OnMainThread(() => ads.OnAdHidden(kind, UnitOf(unit, ad), ad ?? new()));

        public void OnRevenuePaid(AdKind kind, string? unit, AdInfo? ad) =>
            ads.OnMainThread(() => ads.OnAdRevenuePaid(kind, UnitOf(unit, ad), ad));

        /// <summary>
        /// The ad's own unit stands in when the callback names none; the result is null if both are
        /// missing.
        /// </summary>
        static string? UnitOf(string? unit, AdInfo? ad) => AdText.NullIfEmpty(unit) ?? ad?.AdUnit;
    }
}
