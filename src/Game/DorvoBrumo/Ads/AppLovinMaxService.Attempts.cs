/*
 * Books each interstitial or rewarded show from its request to its end. BeginAttempt saves the
 * attempt in the preferences and sends the request event, ShowViaSdk hands it to the SDK, and
 * EndAsHidden or EndAsFailed sends the closing event, after which the saved copy is deleted.
 * Complete then clears the state of the show and runs the caller's callback, so an attempt must be
 * ended before it is completed. If the callbacks stay away, a watchdog or the next request leads
 * to Recover, which ends and completes the attempt in their place. A copy that is still saved when
 * ReportInterruptedAttempts runs is reported as interrupted.
 */
using System.Text.Json;
using Engine.Device;
using Engine.Loop;

namespace DorvoBrumo.Ads;

/// <summary>
/// Every show is an attempt that ends exactly once, also when the SDK throws or never calls back, or the program dies.
/// </summary>
public sealed partial class AppLovinMaxService
{
    const string SdkCallback = "sdk_callback";
    const string DecisionGate = "decision_gate";
    const string TakeRace = "take_race";

    /// <summary>A show that is older than this at the next request counts as lost.</summary>
    const double StaleShowMs = 30_000;

    readonly AdStatistics m_interStats = new("ads_inter_impressions", "ads_inter_count_lifetime");
    readonly AdStatistics m_rewardedStats = new("ads_rewarded_impressions", "ads_rewarded_count_lifetime");
    readonly Dictionary<string, LoadedAd> m_loadedAds = [];

    /// <summary>
    /// Both watchdogs are null until CreateWatchdogs has run, which must happen before the first
    /// show, because showing arms them without a check.
    /// </summary>
    MaxWatchdog m_interstitialWatchdog = null!;
    MaxWatchdog m_rewardedWatchdog = null!;

    /// <summary>The open attempts; a substitute (an interstitial shown for a rewarded ad) is stored in both.</summary>
    AdAttempt? m_interAttempt;
    AdAttempt? m_rewardAttempt;

    /// <summary>The attempts that were begun last, for reports that come after their end.</summary>
    AttemptIds m_interShowIds;
    AttemptIds m_rewardShowIds;

    int m_sessionAdIndex;
    string? m_sessionAdIndexSession;

    /// <summary>Supplies the id of the level attempt that an ad is shown in.</summary>
    public static Func<string?>? GameGuidProvider { get; set; }

    public static string NewAdAttemptId() => Guid.NewGuid().ToString("N");

    /// <summary>
    /// The provider may be unset, throw or return an empty text. Each of these gives null, so an ad
    /// is never held up by a missing id.
    /// </summary>
    static string? CurrentGameGuid()
    {
        string? guid = null;
        Guard("the provider of the game id threw", () => guid = GameGuidProvider?.Invoke());
        return AdText.NullIfEmpty(guid);
    }

    /// <summary>
    /// Saves at once, so that the deletion outlives a sudden end of the program. Otherwise
    /// ReportInterruptedAttempts could later report an attempt that had ended.
    /// </summary>
    static void ForgetSavedAttempt(string key) => Guard("failed to delete " + key, () =>
    {
        Preferences.Delete(key);
        Preferences.Save();
    });

    AdStatistics StatsOf(AdKind kind) => kind == AdKind.Rewarded ? m_rewardedStats : m_interStats;

    MaxWatchdog WatchdogOf(AdKind kind) => kind == AdKind.Rewarded ? m_rewardedWatchdog : m_interstitialWatchdog;

    /// <summary>The open attempt that the callbacks of a format are about.</summary>
    AdAttempt? AttemptOf(AdKind kind) =>
        kind == AdKind.Interstitial ? m_interAttempt : m_substitute == null ? m_rewardAttempt : null;

    /// <summary>The format that an ad counts as, for the player and in the statistics: a substitute counts as rewarded.</summary>
    AdKind CountedKind(AdKind kind) => m_substitute != null ? AdKind.Rewarded : kind;

    void CreateWatchdogs()
    {
        m_interstitialWatchdog = Create(AdKind.Interstitial);
        m_rewardedWatchdog = Create(AdKind.Rewarded);

        MaxWatchdog Create(AdKind kind) => new(() => AwaitsSdk(kind), reason => RecoverLostCallback(kind, reason));
    }

    /// <summary>
    /// Whether the show waits for SDK callbacks. False for the simulated ad, which has no unit, and for one visibly playing.
    /// </summary>
    bool AwaitsSdk(AdKind kind) => AttemptOf(kind) is { AdUnit: not null } && Sdk is not { IsPlayingInWindow: true };

    /// <summary>
    /// Takes each saved attempt for one that an earlier run left open and then deletes it, so it
    /// must run before this run's first BeginAttempt.
    /// </summary>
    void ReportInterruptedAttempts()
    {
        foreach (string key in new[] { AdAttempt.InterAttemptKey, AdAttempt.RewardedAttemptKey }.Where(Preferences.Has))
        {
            Guard("failed to report " + key, () =>
            {
                if (Preferences.GetText(key) is { Length: > 0 } json)
                    Send(new AdInterruptedAnalyticsEvent(
                        JsonSerializer.Deserialize<SavedAdAttempt>(json, JsonSerializerOptions.Web)!));
            });
            // Stands outside the guarded step, so an entry that can't be read is dropped too,
            // instead of failing again at each start.
            ForgetSavedAttempt(key);
        }
    }

    /// <summary>
    /// Must come before the SDK is asked to show, so that the saved copy already exists if the
    /// program dies during the ad.
    /// </summary>
    void BeginAttempt(AdAttempt attempt, ScriptIdentity decision)
    {
        // Goes by the attempt's AdType, whereas ShowViaSdk passes its Kind to the SDK; the two
        // need not agree for a substitute.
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

    /// <summary>
    /// Counts from 1 within a session, over both formats. After two ads the next one gets 3, but if
    /// the session id has changed it gets 1.
    /// </summary>
    int NextSessionAdIndex()
    {
        string session = CommonAnalyticsValues.LocalSessionId;
        if (session != m_sessionAdIndexSession) (m_sessionAdIndexSession, m_sessionAdIndex) = (session, 0);
        return ++m_sessionAdIndex;
    }

    /// <summary>
    /// Needs an attempt with a unit and a present SDK, so the simulated ad must not come here. If
    /// the SDK throws, no callback can be relied on, and this method ends and completes the attempt
    /// itself.
    /// </summary>
    void ShowViaSdk(AdAttempt attempt)
    {
        try { Sdk!.Show(attempt.Kind, attempt.AdUnit!, attempt.Placement); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            string error = AdText.NullIfEmpty(exception.Message) ?? exception.GetType().Name;
            EndAsFailed(attempt, attempt.Placement, attempt.Network, new(null, error), "exception");
            m_cpm?.Recover(attempt.Kind);
            Complete(attempt.Kind);
        }
    }

    /// <summary>
    /// Does nothing if the attempt has already ended, so a recovery and a callback that follows it
    /// can't both send a closing event.
    /// </summary>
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

    /// <summary>
    /// The saved copy stays while the attempt is open. The first event sent after its end deletes
    /// the copy, and Forgotten keeps later ones from doing so again.
    /// </summary>
    void SendFor(AdAttempt attempt, AdAnalyticsEvent evt, bool withEcpm = false)
    {
        attempt.Substitute?.Mark(evt, withEcpm);
        Send(evt, new(attempt.Id, attempt.GameGuid));
        if (!attempt.Ended || attempt.Forgotten) return;
        attempt.Forgotten = true;
        ForgetSavedAttempt(attempt.PrefsKey);
    }

    /// <summary>
    /// With a substitute in flight the rewarded format is skipped, because CompleteInterstitial
    /// completes the rewarded request itself.
    /// </summary>
    void Complete(AdKind kind)
    {
        if (kind == AdKind.Interstitial) CompleteInterstitial();
        else if (m_substitute == null) CompleteRewarded();
    }

    /// <summary>
    /// A show that started at 10,000 ms becomes stale at 40,000: a request at that moment leaves it
    /// alone, one at 40,001 recovers it. The end is booked as 40,000 rather than the current time,
    /// so a long pause doesn't lengthen the ad.
    /// </summary>
    void RecoverIfStale(AdKind kind, string what)
    {
        double staleAtMs = (kind == AdKind.Rewarded ? m_rewardShowStartedMs : m_interShowStartedMs) + StaleShowMs;
        if (NowMs <= staleAtMs || !AwaitsSdk(kind)) return;
        Log.Error($"[AppLovinMaxService] {what} close callback never arrived — recovering stale in_flight at next request");
        Recover(kind, staleAtMs, "stale_timeout");
    }

    void RecoverLostCallback(AdKind kind, string reason)
    {
        Log.Error($"[AppLovinMaxService] {AdText.TypeOf(kind)} close callback never arrived ({reason}) — recovering now");
        Recover(kind, NowMs, "watchdog_focus");
    }

    /// <summary>
    /// Needs an open attempt, which RecoverIfStale ensures through AwaitsSdk. Complete comes last
    /// because it clears the substitute that CountedKind reads and may run a callback that starts
    /// the next show.
    /// </summary>
    void Recover(AdKind kind, double endMs, string closeReason)
    {
        var attempt = AttemptOf(kind)!;
        StatsOf(CountedKind(kind)).AddEnd(endMs);
        m_cpm?.Recover(kind);
        m_cpm?.Refill(kind);
        // The display callback may be lost as well, so a granted reward also proves that a
        // rewarded ad was seen. Without either sign the attempt ends as failed, not as hidden.
        bool wasSeen = WatchdogOf(kind).Displayed || attempt.AdType == AdText.Rewarded && m_rewardGranted;
        if (wasSeen) EndAsHidden(attempt, attempt.Placement, attempt.Network, closeReason);
        else EndAsFailed(attempt, attempt.Placement, attempt.Network, new(null, "never_displayed"), closeReason);
        Complete(kind);
    }

    readonly record struct AttemptIds(string Id, string? GameGuid);
}
