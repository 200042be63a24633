/*
 * Decides whether an interstitial is due when a level ends and carries it from there to the
 * caller's callback. TryShowInterstitial first asks DecideInterstitial, which runs the fixed
 * checks and then the script, and after that takes a loaded unit and starts the show. A refusal
 * goes through BlockInterstitial, which reports the reason. A started show keeps its callback in
 * m_interstitialClosedCallback, which also marks it as in flight until CompleteInterstitial clears
 * it. CanShowLevelCompletedInterstitial may decide ahead of time, and its ids then pass to the
 * matching request.
 */
using Foundation.JS;
using Jint;
using Jint.Native;
using Jint.Native.Object;

namespace DorvoBrumo.Ads;

/// <summary>Ads between levels. A script decides on them within fixed rules; without a usable script there are none.</summary>
public sealed partial class AppLovinMaxService
{
    const string LevelCompleted = "level_completed";
    const string LevelFailed = "level_failed";
    const string LevelQuit = "level_quit";
    const string NotReady = "not_ready";
    const string InFlight = "in_flight";
    const string JsUnavailable = "js_unavailable";
    const int MaxDecisionTries = 3;
    const int MaxReasonLength = 100;

    /// <summary>Set while an interstitial or a substitute is in flight.</summary>
    Action? m_interstitialClosedCallback;

    /// <summary>
    /// Not cleared by CompleteInterstitial, so revenue that is reported after the close still finds
    /// its placement.
    /// </summary>
    string? m_pendingShowPlacement;
    int m_pendingShowLevel;
    double m_interShowStartedMs;

    /// <summary>The ids of the last decision.</summary>
    AttemptIds m_interIds;

    /// <summary>The level of a pre-check that succeeded; the decision that follows reuses its ids.</summary>
    int? m_precheckLevel;

    bool m_warnedNoScript;

    /// <summary>For the options panel.</summary>
    public string LastInterstitialDecision { get; set; } = "-";

    public bool InterstitialReady => m_cpm?.IsReady(AdKind.Interstitial) ?? false;

    /// <summary>May run the script, so don't call it every frame.</summary>
    public bool InterstitialsEnabled => ScriptBoolOrTrue("interstitialAdsEnabled", "interstitial_ui");

    /// <summary>Calls back exactly once: after the interstitial, or at once if none is due.</summary>
    public void OnLevelCompleted(int level, LevelDifficulty difficulty, Action? onAdClosed, string? gameGuid)
    {
        if (!TryShowInterstitial(level, difficulty, LevelCompleted, onAdClosed, gameGuid)) onAdClosed?.Invoke();
    }

    /// <inheritdoc cref="OnLevelCompleted"/>
    public void OnLevelFailed(int level, LevelDifficulty difficulty, Action? onAdClosed)
    {
        if (!TryShowInterstitial(level, difficulty, LevelFailed, onAdClosed, null)) onAdClosed?.Invoke();
    }

    /// <inheritdoc cref="OnLevelCompleted"/>
    public void OnLevelQuit(int level, LevelDifficulty difficulty, Action? onAdClosed, string? gameGuid)
    {
        if (!TryShowInterstitial(level, difficulty, LevelQuit, onAdClosed, gameGuid)) onAdClosed?.Invoke();
    }

    /// <summary>Whether <see cref="OnLevelCompleted"/> would show an ad.</summary>
    public bool CanShowLevelCompletedInterstitial(int level, LevelDifficulty difficulty, string? gameGuid)
    {
        if (!DecideInterstitial(new(level, difficulty, LevelCompleted), gameGuid, reusePrecheck: false)) return false;
        // Set only after the decision, because DecideInterstitial clears the field.
        m_precheckLevel = level;
        return true;
    }

    /// <returns>False if none started; the callback doesn't run then.</returns>
    public bool TryShowInterstitial(int level, LevelDifficulty difficulty, string placement, Action? onClosed, string? gameGuid)
    {
        var occasion = new Occasion(level, difficulty, placement);
        // Only a completed level may reuse the pre-check, since that is the only occasion it is
        // made for.
        if (!DecideInterstitial(occasion, gameGuid, reusePrecheck: placement == LevelCompleted)) return false;
        if (TryTakeInterstitial() is not { } unit)
        {
            // The unit was ready during the decision but could not be taken now. The stage
            // take_race tells this apart from a refusal by the decision, which may also be
            // not_ready.
            BlockInterstitial(occasion, NotReady, TakeRace);
            return false;
        }

        var attempt = new AdAttempt(m_interIds.Id, AdText.Interstitial, placement, m_interIds.GameGuid, unit);
        ShowInterstitial(attempt, level, onClosed, DecisionIdentity);
        return true;
    }

    public void LoadInterstitial() => m_cpm?.Refill(AdKind.Interstitial);

    bool DecideInterstitial(Occasion occasion, string? gameGuid, bool reusePrecheck)
    {
        // After a pre-check for level 12, completing level 12 keeps its ids, so both steps share
        // one attempt id. Level 13, or a failed level 12, gets new ones.
        if (!reusePrecheck || m_precheckLevel != occasion.Level)
            m_interIds = new(NewAdAttemptId(), gameGuid ?? CurrentGameGuid());
        m_precheckLevel = null;
        AdDeviceState.Refresh();
        // Callbacks that are already waiting are handled first, so that a close or a load that has
        // just come in counts for this decision.
        DrainCallbacks();
        string? reason = EvaluateInterstitial(occasion);
        if (reason == null) NoteDecision("SHOW", occasion);
        else BlockInterstitial(occasion, reason, DecisionGate);
        return reason == null;
    }

    /// <returns>The reason why no ad is shown; null if one is.</returns>
    string? EvaluateInterstitial(Occasion occasion)
    {
        // The order matters: recovering a stale show can clear the callback that the in-flight
        // check reads. The script is asked only after the fixed rules, and readiness comes last,
        // so not_ready means that the script had agreed.
        if (m_interstitialClosedCallback != null) RecoverIfStale(AdKind.Interstitial, AdText.Interstitial);
        if (AdsRemoved) return "ads_removed";
        if (!AdsEnabled) return "disabled";
        if (m_interstitialClosedCallback != null) return InFlight;
        if (DecideWithJs(occasion) is not var (show, reason)) return JsUnavailable;
        return !show ? reason ?? "js_blocked" : InterstitialReady ? null : NotReady;
    }

    (bool Show, string? Reason)? DecideWithJs(Occasion occasion)
    {
        if (m_decisionScriptRuntime is not { } runtime) return null;
        // Each failure retires the current script, so the next round gets the one that follows. If
        // the first throws and the second answers, the second verdict counts. After three
        // failures, or when no script is left, the result is null and no ad is shown.
        for (int i = 0; i < MaxDecisionTries && runtime.GetEngine() is { } script; i++)
        {
            try
            {
                var context = BuildDecisionContext(occasion);
                return JS.Run(() => ReadVerdict(script.Invoke(DecisionFunction, context)));
            }
            catch (Exception exception)
            {
                Log.Exception(new InvalidOperationException("[AppLovinMaxService] interstitial decision JS threw — retiring this "
                    + "source (remote demotes to baked)", exception));
                runtime.RetireActive("decision_runtime_failure");
            }
        }

        // The error is logged once per service object; later requests without a script only return
        // null.
        if (m_warnedNoScript) return null;
        Log.Error("[AppLovinMaxService] no usable interstitial decision script (asset unassigned / all sources broken) "
            + "— interstitials are OFF (fail-closed)");
        m_warnedNoScript = true;
        return null;
    }

    /// <summary>
    /// An answer with show false and reason "cooldown" gives (false, "cooldown"). A show field that
    /// is not a boolean, such as "yes", throws, which makes DecideWithJs retire the script. A
    /// reason of 130 characters is cut to 100.
    /// </summary>
    static (bool Show, string? Reason) ReadVerdict(JsValue answer)
    {
        if (answer.Read() is not ObjectInstance verdict)
            throw new InvalidDataException("decision returned unexpected shape: " + (answer.Read()?.GetType().Name ?? "null"));
        return verdict.Get("show").Read() is bool show
            ? (show, verdict.Get("reason").Read() is string reason ? reason[..Math.Min(reason.Length, MaxReasonLength)] : null)
            : throw new InvalidDataException("decision verdict has no boolean 'show' field");
    }

    void NoteDecision(string verdict, Occasion occasion) =>
        LastInterstitialDecision = $"{verdict} @L{occasion.Level} {occasion.Placement}";

    void BlockInterstitial(Occasion occasion, string reason, string stage)
    {
        NoteDecision("BLOCK " + reason, occasion);
        string? states = reason switch
        {
            NotReady => m_cpm?.Describe(AdKind.Interstitial),
            JsUnavailable => DescribeJsUnavailable(),
            _ => null,
        };
        // Network reachability is sent with not_ready only, where it helps to explain why no ad
        // was loaded.
        bool? reachable = reason == NotReady ? m_lastReachable : null;
        Send(
            new AdBlockedAnalyticsEvent(
                AdText.Interstitial, occasion.Placement, reason, DecisionIdentity, stage, states, reachable),
            m_interIds);
    }

    string? TryTakeInterstitial()
    {
        string? unit = m_cpm?.TryTake(AdKind.Interstitial);
        // The unit may have served as a substitute before. Without this, revenue from the new show
        // would be counted as rewarded.
        if (unit != null) m_substituteByUnit.Remove(unit);
        return unit;
    }

    void ShowInterstitial(AdAttempt attempt, int level, Action? onClosed, ScriptIdentity decision)
    {
        (m_pendingShowPlacement, m_pendingShowLevel, m_interShowStartedMs) = (attempt.Placement, level, NowMs);
        // A caller without a callback gets an empty one, because null means that no interstitial
        // is in flight. This and the attempt must be set before ShowViaSdk, which can complete the
        // show before it returns.
        m_interstitialClosedCallback = onClosed ?? (static () => { });
        m_interstitialWatchdog.Arm();
        m_interAttempt = attempt;
        BeginAttempt(attempt, decision);
        ShowViaSdk(attempt);
    }

    void CompleteInterstitial()
    {
        m_interstitialWatchdog.Complete();
        // The fields are copied and cleared before the callback runs. It may start the next show,
        // which would otherwise be refused as in flight or have its state wiped afterwards.
        var (onClosed, substitute) = (m_interstitialClosedCallback, m_substitute);
        (m_interstitialClosedCallback, m_interAttempt, m_substitute) = (null, null, null);
        if (onClosed != null) Guard("interstitial onClosed continuation threw", onClosed);
        if (substitute != null) CompleteRewarded();
    }
}
