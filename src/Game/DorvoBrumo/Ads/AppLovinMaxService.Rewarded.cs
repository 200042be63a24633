using Engine.Device;

namespace DorvoBrumo.Ads;

/// <summary>Ads that the player chooses to watch for a reward. An interstitial may stand in for one.</summary>
public sealed partial class AppLovinMaxService
{
    const string RewardedInterSubKey = "rewarded_inter_sub_enabled";
    const string RewardedWatchCountKey = "rewarded_watch_count";
    const string RewardedFallbackGrantKey = "rewarded_fallback_grant";

    /// <summary>The substitute that each unit has shown last: its revenue may be reported after its end.</summary>
    readonly Dictionary<string, SubstituteShow> m_substituteByUnit = [];

    /// <summary>Set while a rewarded ad, a substitute or the simulated ad is in flight.</summary>
    Action<bool>? m_rewardCallback;

    SubstituteShow? m_substitute;
    string? m_rewardPlacement;
    double m_rewardShowStartedMs;
    bool m_rewardGranted;
    bool m_rewardGrantedByFallback;
    int m_rewardedCompletedThisSession;

    /// <summary>A reward was earned; gives the placement.</summary>
    public event Action<string?>? RewardedWatched;

    /// <summary>Whether screens show their buttons for rewarded ads. May run the script, so don't call it every frame.</summary>
    public bool RewardedEnabled => DebugRewardedEnabled && ScriptBoolOrTrue("rewardedAdsEnabled", "rewarded_ui");

    public bool RewardedReady => RewardedStubEnabled || (m_cpm?.IsReady(AdKind.Rewarded) ?? false);

    public bool SubstituteReady =>
        AllowsSubstitutes && !MeticaEnabled && m_interstitialClosedCallback == null && InterstitialReady;

    public bool RewardedOrSubstituteReady => RewardedReady || SubstituteReady;

    /// <summary>The last ad that was started reached the screen: if it paid nothing, the player closed it.</summary>
    public bool LastRewardedWasDisplayed { get; private set; }

    static bool AllowsSubstitutes => CpmConfigOr(RewardedInterSubKey, false);

    /// <summary>Null while the reward isn't earned.</summary>
    string? RewardSource => !m_rewardGranted ? null
        : m_rewardAttempt?.Substitute != null ? "substitute_display"
        : m_rewardGrantedByFallback ? "fallback" : SdkCallback;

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
        AdDeviceState.Refresh();
        DrainCallbacks();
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

    /// <summary>Reports that no ad was ready, for callers that checked readiness themselves.</summary>
    public void ReportRewardedNotReady(string? placement, string? adAttemptId) =>
        Send(RewardedBlocked(placement, NotReady, DecisionGate), new(adAttemptId ?? "", CurrentGameGuid()));

    public void LoadRewarded() => m_cpm?.Refill(AdKind.Rewarded);

    /// <returns>The request with the ad that was taken for it; null if there is no ad, which is reported.</returns>
    AdAttempt? ChooseRewarded(AdAttempt request)
    {
        if (m_rewardCallback != null) return Refuse(RewardedBlocked(request.Placement, InFlight, DecisionGate));
        if (RewardedStubEnabled) return request;
        bool interReady = SubstituteReady;
        bool rewardedReady = RewardedReady;
        if (interReady)
        {
            double rwdEcpm = rewardedReady ? m_cpm!.BestEcpm(AdKind.Rewarded) : 0;
            var substitute =
                new SubstituteShow(rewardedReady ? "pricier" : NotReady, rwdEcpm, m_cpm!.BestEcpm(AdKind.Interstitial));
            if ((!rewardedReady || substitute.InterEcpm > substitute.RwdEcpm) && TryTakeInterstitial() is { } interstitial)
                return request with { AdUnit = interstitial, Substitute = substitute };
        }

        if (rewardedReady && m_cpm!.TryTake(AdKind.Rewarded) is { } unit) return request with { AdUnit = unit };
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
        ? new(AdText.Rewarded, placement, reason, default, stage, m_cpm?.Describe(AdKind.Rewarded), m_lastReachable)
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

    void ApplyFallbackGrant(string network)
    {
        if (m_rewardGranted || MeticaEnabled || !m_rewardedWatchdog.Displayed) return;
        double seconds = (NowMs - m_rewardShowStartedMs) / 1000;
        if (!FallbackGrant.Parse(CpmConfigOr(RewardedFallbackGrantKey, "")).Applies(network, seconds)) return;
        Log.Warning($"[AppLovinMaxService] rewarded fallback grant: network={network} elapsed={seconds:0}s, no reward callback");
        (m_rewardGranted, m_rewardGrantedByFallback) = (true, true);
    }

    void CompleteRewarded()
    {
        m_rewardedWatchdog.Complete();
        var (onComplete, attempt, source, byFallback) =
            (m_rewardCallback, m_rewardAttempt, RewardSource, m_rewardGrantedByFallback);
        (m_rewardCallback, m_rewardAttempt) = (null, null);
        (m_rewardGranted, m_rewardGrantedByFallback) = (false, false);
        LoadRewarded();
        if (attempt != null && source != null)
        {
            m_rewardedCompletedThisSession++;
            TrackRewardedWatched(attempt, source, byFallback);
            Guard("a listener of RewardedWatched threw", () => RewardedWatched?.Invoke(attempt.Placement));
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
}
