using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Gameplay;
using Foundation.JS;

namespace Core.LiveOps.Traps;

/// <summary>Base of the two trap events: a run of wins in a row that a loss, a quit or a killed program ends.</summary>
public abstract class TrapEventController<TSelf, TState>(string featureKey, string stateKey, string logTag)
    : LiveOpsService<TSelf, TState>(featureKey, stateKey, logTag), ITrapEvent, IEventAtStake, ILevelListener
    where TSelf : TrapEventController<TSelf, TState>
    where TState : RoundState, new()
{
    readonly string m_logTag = logTag;
    readonly LiveOpsViewReport m_intro = new("intro"), m_matchmaking = new("intro");
    readonly LiveOpsViewReport m_screen = new("main"), m_results = new("results");

    bool m_isScriptWarm;

    public abstract bool IsJoined { get; }

    public abstract bool IsEliminated { get; }

    public virtual bool HoldsOtherTraps => false;

    public abstract bool CanJoin { get; }

    /// <summary>Losing or leaving a level now loses the run.</summary>
    public abstract bool IsRunAtStake { get; }

    public abstract int CurrentProgress { get; }

    public abstract int RequiredWins { get; }

    public abstract int LobbySize { get; }

    public abstract int WinnersCount { get; }

    /// <summary>One finisher's share of the pot.</summary>
    public abstract int RewardAmount { get; }

    public abstract string WarningType { get; }

    public int? PendingCollectProgress { get; protected set; }

    public virtual bool EndsWithLostLevel => IsRunAtStake;

    /// <summary>The screen has hops to show, or the outcome of a level.</summary>
    public abstract bool NeedsLevelResolve { get; }

    /// <summary>The run's time was up before its last win, which is shown only to a player who asks for it.</summary>
    public abstract bool NeedsTimeoutResolve { get; }

    public sealed override bool HasEmptyResult => NeedsTimeoutResolve;

    protected override bool PlaysOn => IsJoined;

    protected abstract string? PlanScriptSource { get; }

    /// <summary>Names the run, if there has been one.</summary>
    protected abstract LiveOpsContext AnalyticsContext { get; }

    protected abstract LiveOpsContext WindowContext { get; }

    /// <summary>The screen has hops or a fall to play.</summary>
    protected abstract bool ScreenWillAnimate { get; }

    bool IEventAtStake.IsAtStake => IsRunAtStake;

    public static string FailCauseName(FailCause cause) =>
        cause switch { FailCause.Quit => "quit", FailCause.AbruptQuit => "abrupt_quit", _ => "fail" };

    /// <summary>Ticks during levels too, where no menu button does.</summary>
    public override void OnUpdate() => Tick();

    public abstract int GetRemainingPlayers(int progress);

    public abstract void OnLevelWon(int completedLevel);

    public abstract void OnLevelFailed(FailCause cause);

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level);

    void ILevelListener.OnLevelLost(FailCause cause) => OnLevelFailed(cause);

    public void AcknowledgeStart() => MarkIntroduced();

    /// <summary>"Not now": the invitation comes again after a while.</summary>
    public abstract void SuppressStartPopup();

    public bool ConsumePendingCollectProgress(out int fromProgress)
    {
        (fromProgress, PendingCollectProgress) = (PendingCollectProgress ?? -1, null);
        return fromProgress >= 0;
    }

    /// <summary>Call wherever a run can be joined: compiling the interpreter would otherwise stall the join.</summary>
    public void WarmUpScript()
    {
        if (m_isScriptWarm || PlanScriptSource is not { } source) return;
        m_isScriptWarm = true;
        _ = Task.Run(() => JS.WarmUp(source));
    }

    public void NotifyStartPopupOpened(OpenCause cause) =>
        m_intro.Opened(WindowContext, cause, hasAnimation: false, StartPopupParams());

    public void NotifyStartPopupJoinClicked() => m_intro.Joined(m_intro.Opening);

    public void NotifyStartPopupCloseClicked() => m_intro.Closed(true, m_intro.Opening);

    public void NotifyMatchmakingOpened() =>
        m_matchmaking.Opened(AnalyticsContext, OpenCause.Auto, hasAnimation: true, new LiveOpsParams().Add("screen", "matchmaking"));

    public void NotifyMatchmakingClosed(bool animationFinished) => m_matchmaking.Closed(animationFinished, m_matchmaking.Opening);

    public void NotifyScreenOpened(OpenCause cause) =>
        m_screen.Opened(AnalyticsContext, cause, ScreenWillAnimate, ScreenParams());

    public void NotifyScreenClosed(bool animationFinished) => m_screen.Closed(animationFinished, m_screen.Opening);

    public void NotifyResultsOpened() => m_results.Opened(AnalyticsContext, OpenCause.Auto, hasAnimation: true,
        new LiveOpsParams().Add("reward", RewardAmount).Add("winners", WinnersCount));

    public void NotifyResultsClosed() => m_results.Closed(true, m_results.Opening);

    /// <summary>The types of a run's levels, as the plan scripts know them.</summary>
    protected string[] ResolveLevelTypes(int firstLevel) =>
        [.. Enumerable.Range(0, RequiredWins).Select(step => TrapPlan.LevelTypeToken(DifficultyOf(firstLevel + step)))];

    protected void Pay(Reward[] rewards, string stepId, string? eventId, string grantId) =>
        EconomyService.Instance.Grant(rewards, EconomyTransaction.For(EconomySources.Event(FeatureKey), PaymentMethod.Auto)
            .WithSourceId(stepId).WithLiveOps(FeatureKey, eventId).WithGrant(grantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim));

    protected abstract LiveOpsParams StartPopupParams();

    protected abstract LiveOpsParams ScreenParams();

    protected void SendRunEnded(string outcome, LiveOpsParams parameters) =>
        LiveOpsAnalytics.RunEnded(AnalyticsContext, outcome, CurrentProgress, null, CurrentProgress, parameters);

    LevelDifficulty DifficultyOf(int level)
    {
        try { return LevelDifficultyResolver.Resolve(level); }
        catch (Exception exception)
        {
            Log.Warning($"{m_logTag} Could not resolve level {level}'s difficulty, treating it as Normal: {exception.Message}");
            return LevelDifficulty.Normal;
        }
    }
}
