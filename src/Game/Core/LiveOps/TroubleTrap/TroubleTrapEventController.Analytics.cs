using Core.Analytics.LiveOps;
using Core.LiveOps.Traps;

namespace Core.LiveOps.TroubleTrap;

/// <summary>What is reported of windows and runs. Whatever is sent once is marked in the save first.</summary>
public sealed partial class TroubleTrapEventController
{
    protected override LiveOpsContext WindowContext => new(FeatureKey, EventId);

    protected override LiveOpsContext AnalyticsContext => string.IsNullOrEmpty(State.RunId) ? WindowContext
        : new(FeatureKey, EventId, State.RunId, LiveOpsVariants.TroubleTrap(State.ConfigVersion), State.RunId);

    protected override bool ScreenWillAnimate => NeedsProgressChoreo || NeedsResolve;

    protected override LiveOpsParams StartPopupParams() => new LiveOpsParams().Add("screen", "start")
        .Add("on_cooldown", RejoinCooldownRemainingMs > 0).Add("grand_prize", GrandPrizeAmount)
        .Add("config_version", ActiveConfigVersion);

    protected override LiveOpsParams ScreenParams() =>
        new LiveOpsParams().Add("progress", CurrentProgress).Add("players_left", PlayersLeft).Add("resolving", NeedsResolve);

    LiveOpsParams RunParams() => new LiveOpsParams()
        .Add("config_version", State.ConfigVersion).Add("target_winners", FinalWinnerTarget)
        .Add("stage_plan", TrapPlan.Format(StagePlayerCounts)).Add("plan_source", State.StagePlanSource)
        .Add("grand_prize", GrandPrizeAmount).Add("start_level", State.StartLevel);

    void SendStart(bool migrated)
    {
        State.AnalyticsStartSent = true;
        Save();
        var window = new LiveOpsParams().Add("lobby_size", LobbySize).Add("required_wins", RequiredWins)
            .Add("unlock_level", UnlockLevel)
            .Add("duration_ms", State.EndMs - State.StartMs);
        LiveOpsAnalytics.Start(WindowContext, migrated ? window.Add("migrated", true) : window);
    }

    void SendRunWon()
    {
        LiveOpsAnalytics.StepReached(AnalyticsContext, GrandPrizeStepId, null, "final", RequiredWins);
        SendRunEnded(
            "won", new LiveOpsParams().Add("winners", WinnersCount).Add("reward", RewardAmount).Add("run_number", RunCount));
    }

    void SettleTimedOutRun()
    {
        if (!IsResolved || Outcome != RunOutcome.TimedOut || State.RunEndSent) return;
        State.RunEndSent = true;
        Save();
        SendRunEnded("expired", new LiveOpsParams().Add("run_number", RunCount));
    }

    void SendWindowCompletedIfDue()
    {
        if (!HasEvent || State.CompletedSent || HasActiveEvent) return;
        State.CompletedSent = true;
        Save();
        bool hasRun = RunCount >= 1, isOwed = State.WonThisWindow && !State.RewardClaimed;
        string outcome = State.WonThisWindow ? "won" : hasRun && (LastRunLost || IsEliminated) ? "lost" : "expired";
        int? best = hasRun ? State.BestProgress : null;
        var window = new LiveOpsParams().Add("run_count", RunCount)
            .Add("config_version", hasRun ? State.ConfigVersion : CurrentConfigVersion)
            .AddNullable("winners", hasRun ? CountWinners(State.WonThisWindow) : null);
        LiveOpsAnalytics.Completed(AnalyticsContext, timeFinished: true, outcome, null, best, best, null,
            isOwed, isOwed ? State.RewardGrantId : null, window);
    }
}
