using System.Text.Json;
using Engine.Device;
using Engine.Loop;
using static DorvoBrumo.Ads.AppLovinMaxService;

namespace DorvoBrumo.Ads;

/// <summary>
/// Every show is an attempt that ends exactly once, also when the SDK throws or never calls back, or the program dies. An
/// interstitial may stand in for a rewarded ad.
/// </summary>
sealed class AdShows
{
    public const string RewardedWatchCountKey = "rewarded_watch_count";

    const string SdkCallback = "sdk_callback";
    const string RewardedInterSubKey = "rewarded_inter_sub_enabled";
    const string RewardedFallbackGrantKey = "rewarded_fallback_grant";

    /// <summary>A show that is older than this at the next request counts as lost.</summary>
    const double StaleShowMs = 30_000;

    readonly AppLovinMaxService m_ads;
    readonly Action<string?> m_rewardWatched;
    readonly MaxReporter m_adRevenueReporter;
    readonly MaxWatchdog m_interstitialWatchdog;
    readonly MaxWatchdog m_rewardedWatchdog;
    readonly AdStatistics m_interStats = new("ads_inter_impressions", "ads_inter_count_lifetime");
    readonly AdStatistics m_rewardedStats = new("ads_rewarded_impressions", "ads_rewarded_count_lifetime");
    readonly Dictionary<string, LoadedAd> m_loadedAds = [];

    /// <summary>The substitute that each unit has shown last: its revenue may be reported after its end.</summary>
    readonly Dictionary<string, SubstituteShow> m_substituteByUnit = [];

    /// <summary>The open attempts; a substitute (an interstitial shown for a rewarded ad) is stored in both.</summary>
    AdAttempt? m_interAttempt;
    AdAttempt? m_rewardAttempt;

    /// <summary>The attempts that were begun last, for reports that come after their end.</summary>
    AttemptIds m_interShowIds;
    AttemptIds m_rewardShowIds;

    int m_sessionAdIndex;
    string? m_sessionAdIndexSession;

    /// <summary>Set while an interstitial or a substitute is in flight.</summary>
    Action? m_interstitialClosedCallback;

    string? m_pendingShowPlacement;
    int m_pendingShowLevel;
    double m_interShowStartedMs;

    /// <summary>Set while a rewarded ad, a substitute or the simulated ad is in flight.</summary>
    Action<bool>? m_rewardCallback;

    SubstituteShow? m_substitute;
    string? m_rewardPlacement;
    double m_rewardShowStartedMs;
    bool m_rewardGranted;
    bool m_rewardGrantedByFallback;

    /// <param name="rewardWatched">Called with the placement when a reward was earned.</param>
    public AdShows(AppLovinMaxService ads, Action<string?> rewardWatched)
    {
        (m_ads, m_rewardWatched) = (ads, rewardWatched);
        m_interstitialWatchdog = Create(AdKind.Interstitial);
        m_rewardedWatchdog = Create(AdKind.Rewarded);
        m_adRevenueReporter =
            new MaxReporter(unit => ads.Engine?.TakeImpression(unit), evt => Send(evt), null, () => ads.DecisionIdentity);

        MaxWatchdog Create(AdKind kind) => new(() => AwaitsSdk(kind), reason => RecoverLostCallback(kind, reason));
    }

    public bool IsInterstitialOpen => m_interstitialClosedCallback != null;

    public bool IsRewardOpen => m_rewardCallback != null;

    /// <summary>The level and placement of the last interstitial.</summary>
    public AdOccasion LastInterstitial => new(m_pendingShowLevel, 0, m_pendingShowPlacement ?? "cpm_load");

    public int RewardedCompletedThisSession { get; private set; }

    /// <summary>The last ad that was started reached the screen: if it paid nothing, the player closed it.</summary>
    public bool LastRewardedWasDisplayed { get; private set; }

    public static bool AllowsSubstitutes => CpmConfigOr(RewardedInterSubKey, false);

    /// <summary>Null while the reward isn't earned.</summary>
    string? RewardSource => !m_rewardGranted ? null
        : m_rewardAttempt?.Substitute != null ? "substitute_display"
        : m_rewardGrantedByFallback ? "fallback" : SdkCallback;

    public AdStatistics StatsOf(AdKind kind) => kind == AdKind.Rewarded ? m_rewardedStats : m_interStats;

    public void OnFocus(bool hasFocus)
    {
        m_interstitialWatchdog.OnFocusChanged(hasFocus);
        m_rewardedWatchdog.OnFocusChanged(hasFocus);
    }

    /// <summary>Reports the shows that the end of the last run has cut short.</summary>
    public void ReportInterruptedAttempts()
    {
        foreach (string key in new[] { AdAttempt.InterAttemptKey, AdAttempt.RewardedAttemptKey }.Where(Preferences.Has))
        {
            Guard("failed to report " + key, () =>
            {
                if (Preferences.GetText(key) is { Length: > 0 } json)
                    Send(new AdInterruptedAnalyticsEvent(
                        JsonSerializer.Deserialize<SavedAdAttempt>(json, JsonSerializerOptions.Web)!));
            });
            ForgetSavedAttempt(key);
        }
    }

    /// <returns>The unit to show; null if none is ready.</returns>
    public string? TryTakeInterstitial()
    {
        string? unit = m_ads.Engine?.TryTake(AdKind.Interstitial);
        if (unit != null) m_substituteByUnit.Remove(unit);
        return unit;
    }

    public void ShowInterstitial(AdAttempt attempt, int level, Action? onClosed, ScriptIdentity decision)
    {
        (m_pendingShowPlacement, m_pendingShowLevel, m_interShowStartedMs) = (attempt.Placement, level, NowMs);
        m_interstitialClosedCallback = onClosed ?? (static () => { });
        m_interstitialWatchdog.Arm();
        m_interAttempt = attempt;
        BeginAttempt(attempt, decision);
        ShowViaSdk(attempt);
    }

    /// <inheritdoc cref="AppLovinMaxService.ShowRewarded"/>
    public bool ShowRewarded(
        Action<bool>? onComplete, string? placement,
        string? adAttemptId, string? rewardItemsJson, string? gameGuid)
    {
        TrackGameEvent("rewarded_ad_opportunity", "placement", placement);
        if (m_substitute != null) RecoverIfStale(AdKind.Interstitial, "substitute");
        else if (m_rewardCallback != null) RecoverIfStale(AdKind.Rewarded, AdText.Rewarded);

        var request = new AdAttempt(
            adAttemptId ?? NewAdAttemptId(), AdText.Rewarded, placement, gameGuid ?? CurrentGameGuid(), null)
        {
            RewardItemsJson = rewardItemsJson,
        };
        if (ChooseRewarded(request) is not { } attempt)
        {
            onComplete?.Invoke(false);
            return false;
        }

        StartRewarded(attempt, onComplete ?? (static _ => { }));
        return true;
    }

    /// <inheritdoc cref="AppLovinMaxService.ReportRewardedNotReady"/>
    public void ReportRewardedNotReady(string? placement, string? adAttemptId) =>
        Send(RewardedBlocked(placement, NotReady, DecisionGate), new(adAttemptId ?? "", CurrentGameGuid()));

    /// <summary>Ends a show whose callbacks were lost long ago.</summary>
    public void RecoverIfStale(AdKind kind, string what)
    {
        double staleAtMs = (kind == AdKind.Rewarded ? m_rewardShowStartedMs : m_interShowStartedMs) + StaleShowMs;
        if (NowMs <= staleAtMs || !AwaitsSdk(kind)) return;
        Log.Error($"[AppLovinMaxService] {what} close callback never arrived — recovering stale in_flight at next request");
        Recover(kind, staleAtMs, "stale_timeout");
    }

    /// <param name="attempt">If left out, the last attempt of the event's format.</param>
    public void Send(AdAnalyticsEvent evt, AttemptIds? attempt = null)
    {
        m_ads.Route.StampMediation(evt);
        if (evt.AdType is { Length: > 0 } type)
        {
            attempt ??= type.Equals(AdText.Rewarded, StringComparison.OrdinalIgnoreCase) ? m_rewardShowIds
                : type.StartsWith("inter", StringComparison.OrdinalIgnoreCase) ? m_interShowIds : null;
            evt.AddParameter(new("ad_attempt_id", AdText.NullIfEmpty(attempt?.Id)));
            evt.AddParameter(EventParameter.NullableString("game_guid", attempt?.GameGuid));
        }

        TalvenAnalytics.SendEvent(evt);
    }

    /// <summary>The SDK's callbacks, from here on, come on the main thread and in the same form for both routes.</summary>
    public void OnAdLoaded(AdKind kind, string? unit, AdInfo ad, bool isExpiredReload)
    {
        if (!string.IsNullOrEmpty(unit)) m_loadedAds[unit] = new(ad.Network, ad.CreativeId, ad.Revenue, NowMs);
        Send(new AdLoadedAnalyticsEvent(AdText.TypeOf(kind), unit, ad, isExpiredReload));
        m_ads.Engine?.OnLoaded(kind, unit, ad.Revenue, ad.RevenuePrecision, ad.Network);
    }

    public void OnAdLoadFailed(AdKind kind, string? unit, AdError? error)
    {
        Send(new AdLoadFailedAnalyticsEvent(AdText.TypeOf(kind), unit, error));
        m_ads.Engine?.OnLoadFailed(kind, unit, error?.Code ?? -1, error?.Message);
    }

    public void OnAdDisplayed(AdKind kind, string? unit, AdInfo ad)
    {
        var substitute = kind == AdKind.Interstitial ? m_substitute : null;
        var counted = CountedKind(kind);
        m_rewardGranted |= substitute != null;
        LastRewardedWasDisplayed |= counted == AdKind.Rewarded;
        WatchdogOf(kind).MarkDisplayed();
        m_ads.Engine?.OnDisplayed(kind, unit, ad.CreativeId);
        if (counted == AdKind.Rewarded) m_rewardedStats.AddDisplay(0, m_rewardPlacement, unit, ad);
        else m_interStats.AddDisplay(m_pendingShowLevel, AdText.NullIfEmpty(m_pendingShowPlacement) ?? ad.Placement, unit, ad);

        var shown = new AdShownAnalyticsEvent(AdText.TypeOf(counted), PlacementOf(kind, ad), ad);
        substitute?.Mark(shown, withEcpm: true);
        Send(shown);
        TrackGameEvent("ad_view", "type", AdText.TypeOf(counted));
    }

    public void OnAdClicked(AdKind kind)
    {
        AttemptOf(kind)?.MarkClicked();
        TrackGameEvent("ad_clicked", "type", AdText.TypeOf(CountedKind(kind)));
    }

    public void OnRewardEarned() => m_rewardGranted |= AttemptOf(AdKind.Rewarded) != null;

    public void OnAdDisplayFailed(AdKind kind, string? unit, AdInfo ad, AdError? error) =>
        FinishShow(kind, unit, attempt => EndAsFailed(attempt, PlacementOf(kind, ad), ad.Network, error, SdkCallback));

    public void OnAdHidden(AdKind kind, string? unit, AdInfo ad) => FinishShow(kind, unit, attempt =>
    {
        if (kind == AdKind.Rewarded) ApplyFallbackGrant(ad.Network);
        StatsOf(CountedKind(kind)).AddEnd(NowMs);
        EndAsHidden(attempt, PlacementOf(kind, ad), ad.Network, SdkCallback);
    });

    public void OnAdRevenuePaid(AdKind kind, string? unit, AdInfo? ad)
    {
        unit ??= "";
        var substitute = kind == AdKind.Interstitial ? m_substituteByUnit.GetValueOrDefault(unit) : null;
        string? placement = kind switch
        {
            AdKind.Interstitial => m_pendingShowPlacement,
            AdKind.Rewarded => m_rewardPlacement,
            _ => null,
        };
        m_adRevenueReporter.Report(ad, placement, unit, substitute?.Reason);
        if (ad != null && kind != AdKind.Banner) StatsOf(substitute != null ? AdKind.Rewarded : kind).AddRevenue(unit, ad);
    }

    /// <returns>The request with the ad that was taken for it; null if there is no ad, which is reported.</returns>
    AdAttempt? ChooseRewarded(AdAttempt request)
    {
        if (m_rewardCallback != null) return Refuse(RewardedBlocked(request.Placement, InFlight, DecisionGate));
        if (m_ads.RewardedStubEnabled) return request;
        bool interReady = m_ads.SubstituteReady;
        bool rewardedReady = m_ads.RewardedReady;
        if (interReady)
        {
            double rwdEcpm = rewardedReady ? m_ads.Engine!.BestEcpm(AdKind.Rewarded) : 0;
            var substitute =
                new SubstituteShow(rewardedReady ? "pricier" : NotReady, rwdEcpm, m_ads.Engine!.BestEcpm(AdKind.Interstitial));
            if ((!rewardedReady || substitute.InterEcpm > substitute.RwdEcpm) && TryTakeInterstitial() is { } interstitial)
                return request with { AdUnit = interstitial, Substitute = substitute };
        }

        if (rewardedReady && m_ads.Engine!.TryTake(AdKind.Rewarded) is { } unit) return request with { AdUnit = unit };
        var blocked = RewardedBlocked(request.Placement, NotReady, rewardedReady ? TakeRace : DecisionGate);
        if (!rewardedReady && AllowsSubstitutes) blocked.AddParameter(new("inter_ready", interReady));
        return Refuse(blocked);

        AdAttempt? Refuse(AdBlockedAnalyticsEvent report)
        {
            Send(report, new(request.Id, request.GameGuid));
            return null;
        }
    }

    AdBlockedAnalyticsEvent RewardedBlocked(string? placement, string reason, string stage) => reason == NotReady
        ? new(AdText.Rewarded, placement, reason, default, stage, m_ads.Engine?.Describe(AdKind.Rewarded), m_ads.IsReachable)
        : new(AdText.Rewarded, placement, reason, default, stage, null, null);

    void StartRewarded(AdAttempt attempt, Action<bool> onComplete)
    {
        (m_rewardCallback, m_rewardAttempt, m_rewardPlacement, m_rewardShowStartedMs) =
            (onComplete, attempt, attempt.Placement, NowMs);
        (m_rewardGranted, LastRewardedWasDisplayed) = (false, false);
        if (attempt.Substitute is { } substitute)
        {
            m_substitute = m_substituteByUnit[attempt.AdUnit!] = substitute;
            ShowInterstitial(attempt, level: 0, onClosed: null, decision: default);
            return;
        }

        BeginAttempt(attempt, decision: default);
        if (attempt.AdUnit == null)
        {
            ShowRewardedStub(attempt);
            return;
        }

        m_rewardedWatchdog.Arm();
        ShowViaSdk(attempt);
    }

    void ShowRewardedStub(AdAttempt attempt)
    {
        LastRewardedWasDisplayed = true;
        m_rewardedWatchdog.MarkDisplayed();
        RewardedAdStubView.Show(attempt.Placement, () => m_rewardAttempt == attempt, earned =>
        {
            if (m_rewardAttempt != attempt) return;
            m_rewardGranted = earned;
            EndAsHidden(attempt, attempt.Placement, attempt.Network, SdkCallback);
            CompleteRewarded();
        });
    }

    void BeginAttempt(AdAttempt attempt, ScriptIdentity decision)
    {
        if (attempt.AdType == AdText.Rewarded) m_rewardShowIds = new(attempt.Id, attempt.GameGuid);
        else m_interShowIds = new(attempt.Id, attempt.GameGuid);
        Guard("failed to save " + attempt.PrefsKey, () =>
        {
            var saved = new SavedAdAttempt(
                attempt.Id, attempt.AdType, attempt.Placement ?? "", attempt.GameGuid ?? "", attempt.AdUnit ?? "", App.Version,
                attempt.Substitute != null ? AdText.Interstitial : "", attempt.Substitute?.Reason ?? "", (long)NowMs);
            Preferences.SetText(attempt.PrefsKey, JsonSerializer.Serialize(saved, JsonSerializerOptions.Web));
            Preferences.Save();
        });

        var loaded = m_loadedAds.GetValueOrDefault(attempt.AdUnit ?? "");
        attempt.Network = loaded?.Network;
        SendFor(attempt, new AdRequestedAnalyticsEvent(attempt, loaded, NowMs, NextSessionAdIndex(), decision), withEcpm: true);
    }

    int NextSessionAdIndex()
    {
        string session = CommonAnalyticsValues.LocalSessionId;
        if (session != m_sessionAdIndexSession) (m_sessionAdIndexSession, m_sessionAdIndex) = (session, 0);
        return ++m_sessionAdIndex;
    }

    void ShowViaSdk(AdAttempt attempt)
    {
        try { m_ads.Sdk!.Show(attempt.Kind, attempt.AdUnit!, attempt.Placement); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            string error = AdText.NullIfEmpty(exception.Message) ?? exception.GetType().Name;
            EndAsFailed(attempt, attempt.Placement, attempt.Network, new(null, error), "exception");
            m_ads.Engine?.Recover(attempt.Kind);
            Complete(attempt.Kind);
        }
    }

    /// <summary>
    /// The caller's callback runs even if something here throws. A show that has timed out is reported only to the engine.
    /// </summary>
    void FinishShow(AdKind kind, string? unit, Action<AdAttempt> report)
    {
        var attempt = AttemptOf(kind);
        try
        {
            if (attempt != null) report(attempt);
            m_ads.Engine?.OnFinished(kind, unit);
        }
        finally
        {
            if (attempt != null) Complete(kind);
        }
    }

    void EndAsHidden(AdAttempt attempt, string? placement, string? network, string closeReason)
    {
        if (!attempt.TryEnd()) return;
        bool isRewarded = attempt.AdType == AdText.Rewarded;
        var hidden = new AdHiddenAnalyticsEvent(attempt, placement, network, closeReason, isRewarded ? RewardSource : null);
        if (isRewarded && m_rewardGrantedByFallback) hidden.AddParameter(new("fallback_grant", true));
        SendFor(attempt, hidden);
    }

    void EndAsFailed(AdAttempt attempt, string? placement, string? network, AdError? error, string closeReason)
    {
        if (attempt.TryEnd())
            SendFor(attempt, new AdShowFailedAnalyticsEvent(attempt.AdType, placement, network, error, closeReason));
    }

    void SendFor(AdAttempt attempt, AdAnalyticsEvent evt, bool withEcpm = false)
    {
        attempt.Substitute?.Mark(evt, withEcpm);
        Send(evt, new(attempt.Id, attempt.GameGuid));
        if (!attempt.Ended || attempt.Forgotten) return;
        attempt.Forgotten = true;
        ForgetSavedAttempt(attempt.PrefsKey);
    }

    static void ForgetSavedAttempt(string key) => Guard("failed to delete " + key, () =>
    {
        Preferences.Delete(key);
        Preferences.Save();
    });

    void RecoverLostCallback(AdKind kind, string reason)
    {
        Log.Error($"[AppLovinMaxService] {AdText.TypeOf(kind)} close callback never arrived ({reason}) — recovering now");
        Recover(kind, NowMs, "watchdog_focus");
    }

    void Recover(AdKind kind, double endMs, string closeReason)
    {
        var attempt = AttemptOf(kind)!;
        StatsOf(CountedKind(kind)).AddEnd(endMs);
        m_ads.Engine?.Recover(kind);
        m_ads.Engine?.Refill(kind);
        bool wasSeen = WatchdogOf(kind).Displayed || attempt.AdType == AdText.Rewarded && m_rewardGranted;
        if (wasSeen) EndAsHidden(attempt, attempt.Placement, attempt.Network, closeReason);
        else EndAsFailed(attempt, attempt.Placement, attempt.Network, new(null, "never_displayed"), closeReason);
        Complete(kind);
    }

    void ApplyFallbackGrant(string network)
    {
        if (m_rewardGranted || m_ads.MeticaEnabled || !m_rewardedWatchdog.Displayed) return;
        double seconds = (NowMs - m_rewardShowStartedMs) / 1000;
        if (!FallbackGrant.Parse(CpmConfigOr(RewardedFallbackGrantKey, "")).Applies(network, seconds)) return;
        Log.Warning($"[AppLovinMaxService] rewarded fallback grant: network={network} elapsed={seconds:0}s, no reward callback");
        (m_rewardGranted, m_rewardGrantedByFallback) = (true, true);
    }

    void Complete(AdKind kind)
    {
        if (kind == AdKind.Interstitial) CompleteInterstitial();
        else if (m_substitute == null) CompleteRewarded();
    }

    void CompleteInterstitial()
    {
        m_interstitialWatchdog.Complete();
        var (onClosed, substitute) = (m_interstitialClosedCallback, m_substitute);
        (m_interstitialClosedCallback, m_interAttempt, m_substitute) = (null, null, null);
        if (onClosed != null) Guard("interstitial onClosed continuation threw", onClosed);
        if (substitute != null) CompleteRewarded();
    }

    void CompleteRewarded()
    {
        m_rewardedWatchdog.Complete();
        var (onComplete, attempt, source, byFallback) =
            (m_rewardCallback, m_rewardAttempt, RewardSource, m_rewardGrantedByFallback);
        (m_rewardCallback, m_rewardAttempt) = (null, null);
        (m_rewardGranted, m_rewardGrantedByFallback) = (false, false);
        m_ads.LoadRewarded();
        if (attempt != null && source != null)
        {
            RewardedCompletedThisSession++;
            TrackRewardedWatched(attempt, source, byFallback);
            Guard("a listener of RewardedWatched threw", () => m_rewardWatched(attempt.Placement));
        }

        Guard("rewarded completion continuation threw", () => onComplete?.Invoke(source != null));
    }

    void TrackRewardedWatched(AdAttempt attempt, string source, bool byFallback)
    {
        int count = Preferences.GetInt(RewardedWatchCountKey) + 1;
        Preferences.SetInt(RewardedWatchCountKey, count);
        var watched = new RewardedWatchedAnalyticsEvent(attempt.Placement, count, source, attempt.RewardItemsJson);
        if (byFallback) watched.AddParameter(new("fallback_grant", true));
        SendFor(attempt, watched, withEcpm: true);
        if (count == 1) Send(new FirstRewardedAnalyticsEvent(attempt.Placement));
    }

    MaxWatchdog WatchdogOf(AdKind kind) => kind == AdKind.Rewarded ? m_rewardedWatchdog : m_interstitialWatchdog;

    /// <summary>The open attempt that the callbacks of a format are about.</summary>
    AdAttempt? AttemptOf(AdKind kind) =>
        kind == AdKind.Interstitial ? m_interAttempt : m_substitute == null ? m_rewardAttempt : null;

    /// <summary>The format that an ad counts as, for the player and in the statistics: a substitute counts as rewarded.</summary>
    AdKind CountedKind(AdKind kind) => m_substitute != null ? AdKind.Rewarded : kind;

    /// <summary>
    /// Whether the show waits for SDK callbacks. False for the simulated ad, which has no unit, and for one visibly playing.
    /// </summary>
    bool AwaitsSdk(AdKind kind) => AttemptOf(kind) is { AdUnit: not null } && m_ads.Sdk is not { IsPlayingInWindow: true };

    string? PlacementOf(AdKind kind, AdInfo ad) =>
        kind == AdKind.Rewarded ? m_rewardPlacement : AdText.NullIfEmpty(ad.Placement) ?? m_pendingShowPlacement;
}

/// <summary>What ties the reports about a show together.</summary>
readonly record struct AttemptIds(string Id, string? GameGuid);
