using Core.Analytics.LiveOps;
using Core.Economy;
using Core.Gameplay;
using Core.LiveOps.Traps;
using Core.Shop.Data;

namespace Core.LiveOps.TroubleTrap;

/// <summary>A run from its join to its release.</summary>
public sealed partial class TroubleTrapEventController
{
    public const string GrandPrizeStepId = "grand_prize";

    enum RunOutcome { Won, Lost, TimedOut }

    public override int ListeningOrder => 30;
    public override bool EndsWithLostLevel => IsJoined;
    public override bool IsJoined => HasEvent && State.Joined;
    public override bool IsEliminated => IsJoined && State.Eliminated;
    public override bool IsRunAtStake => IsJoined && !IsResolved;
    public override int CurrentProgress => IsJoined ? State.Progress : 0;
    public override int RewardAmount => TrapPlan.RewardShare(GrandPrizeAmount, WinnersCount);

    public bool CanJoin => IsUnlocked && !State.Joined && RejoinCooldownRemainingMs == 0 && RemainingMs > Config.JoinCutoffMs;
    public bool IsWon => IsJoined && State.Progress >= RequiredWins;
    public bool IsResolved => IsJoined && (IsWon || State.Eliminated || !HasActiveEvent);
    public int RunCount => State.RunCount;

    RunOutcome Outcome => IsWon ? RunOutcome.Won : IsEliminated ? RunOutcome.Lost : RunOutcome.TimedOut;

    public void Join()
    {
        if (!CanJoin) return;
        var s = State;
        (s.Joined, s.JoinedMs, s.ConfigVersion, PendingCollectProgress) = (true, NowMs, CurrentConfigVersion, null);
        s.Progress = s.LastAnimatedProgress = 0;
        s.LastRunLost = s.StartAnimationPlayed = s.RewardClaimed = s.Eliminated = s.ResolveSeen = s.RunEndSent = false;
        s.RunId = $"{EventId}_{s.JoinedMs}";
        s.RunCount++;
        BuildStagePlan(s.StartLevel = Math.Max(1, PlayerLevel));
        Save();
        if (s.RunCount == 1) LiveOpsAnalytics.Joined(AnalyticsContext, "manual", RunParams());
        LiveOpsAnalytics.RunStarted(AnalyticsContext, RunParams().Add("run_number", s.RunCount));
        RaiseChanged();
    }

    public override void OnLevelWon(int completedLevel)
    {
        if (!IsRunAtStake) return;
        PendingCollectProgress ??= State.Progress;
        SetProgress(State.Progress + 1);
        LiveOpsAnalytics.Progress(AnalyticsContext, State.Progress, 1, LevelController.SessionId,
            new LiveOpsParams().Add("players_left", PlayersLeft).Add("completed_level", completedLevel));
        if (IsWon) SendRunWon();
        RaiseChanged();
    }

    public override void OnLevelFailed(FailCause cause)
    {
        if (!IsRunAtStake) return;
        State.Eliminated = State.RunEndSent = true;
        Save();
        SendRunEnded("lost", new LiveOpsParams().Add("cause", FailCauseName(cause)).Add("players_left", PlayersLeft));
        RaiseChanged();
    }

    /// <summary>Pays a won run and releases it, in one step of the save.</summary>
    /// <returns>False if nothing is owed.</returns>
    public bool GrantReward()
    {
        if (!IsWon || State.RewardClaimed) return false;
        using (GlobalSave.BeginStep())
        {
            Reward[] rewards = [new(GameResourceType.Coin, RewardAmount)];
            if (RewardAmount > 0) Pay(rewards, GrandPrizeStepId, EventId, State.RewardGrantId!);
            State.ResolveSeen = State.RewardClaimed = true;
            LiveOpsAnalytics.StepCompleted(AnalyticsContext, GrandPrizeStepId, null, "final", isAutoClaim: true, rewards,
                State.RewardGrantId, new LiveOpsParams().Add("winners", WinnersCount));
            ReleaseFromRun(RunOutcome.Won);
            Save();
        }

        RaiseChanged();
        return true;
    }

    /// <summary>Jumps there, without hops on the screen.</summary>
    public void DebugSetProgress(int progress)
    {
        progress = Math.Clamp(progress, 0, RequiredWins);
        if (!IsRunAtStake || progress == State.Progress) return;
        (State.LastAnimatedProgress, PendingCollectProgress) = (progress, null);
        SetProgress(progress);
        if (IsWon) SendRunWon();
        RaiseChanged();
    }

    public void DebugAdvanceStep() => DebugSetProgress(CurrentProgress + 1);

    void SetProgress(int progress)
    {
        (State.Progress, State.BestProgress) = (progress, Math.Max(State.BestProgress, progress));
        if (IsWon) MarkRunWon();
        Save();
    }

    void MarkRunWon()
    {
        if (string.IsNullOrEmpty(State.RewardGrantId)) State.RewardGrantId = GrantIds.New();
        State.WonThisWindow = State.RunEndSent = true;
    }

    void ReleaseFromRun(RunOutcome outcome)
    {
        State.LastRunLost = outcome == RunOutcome.Lost;
        State.RejoinCooldownEndMs = outcome switch
        {
            RunOutcome.Won => NowMs + RemainingMs,
            RunOutcome.Lost => NowMs + Config.LostRejoinCooldownMs,
            _ => 0,
        };
        State.Joined = State.StartAnimationPlayed = State.Eliminated = false;
        (State.LastAnimatedProgress, State.Progress, PendingCollectProgress) = (-1, 0, null);
    }
}
