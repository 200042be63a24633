using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Gameplay;

namespace Core.LiveOps.TowerTrap;

/// <summary>What is reported of days, runs and screens.</summary>
public sealed partial class TowerTrapEventController
{
    readonly LiveOpsViewReport m_info = new("intro", isTutorial: true);

    string StepId => $"stage_{StageIndex + 1}";
    string StepType => StageIndex < Config.StageCount - 1 ? "step" : "final";

    protected override bool ScreenWillAnimate => HasOwedHops || EndsInFall;
    protected override LiveOpsContext WindowContext => new(FeatureKey, State.CycleId, Variant: Variant(State.DayConfigVersion));

    protected override LiveOpsContext AnalyticsContext => RunId?.StartsWith(State.CycleId + "_", StringComparison.Ordinal) == true
        ? new(FeatureKey, State.CycleId, RunId, Variant(State.RunConfigVersion), RunId) : WindowContext;

    public void NotifyInfoOpened() => m_info.Opened(AnalyticsContext, OpenCause.Manual, hasAnimation: false, Named("info"));

    public void NotifyInfoClosed() => m_info.Closed(true, Named("info"));

    protected override LiveOpsParams StartPopupParams() =>
        StageParams().Add("screen", "start").Add("on_cooldown", RetryCooldownRemainingMs > 0).Add("pot", GrandPrizePot);

    protected override LiveOpsParams ScreenParams() =>
        StageParams().Add("progress", Progress).Add("players_left", GetRemainingPlayers(Progress))
            .Add("resolving", Outcome != null);

    static LiveOpsParams Named(string screen) => new LiveOpsParams().Add("screen", screen);

    static string Variant(int pinned) => LiveOpsVariants.TowerTrap(pinned >= 1 ? pinned : TowerTrapConfig.ConfigVersion);

    LiveOpsParams StageParams() => new LiveOpsParams().Add("stage_index", StageIndex);

    string OfAllStages(Func<int, int> value) => LiveOpsJson.Write(Enumerable.Range(0, Config.StageCount).Select(value));

    void SendStart() => LiveOpsAnalytics.Start(WindowContext, new LiveOpsParams()
        .Add("lobby_size", LobbySize).Add("unlock_level", UnlockLevel)
        .Add("duration_ms", State.CycleEndMs - State.CycleStartMs).Add("stage_count", Config.StageCount)
        .Add("stage_wins_json", OfAllStages(Config.GetRequiredWins)).Add("stage_pots_json", OfAllStages(Config.GetGrandPrizePot))
        .Add("retry_cooldown_ms", Config.LostRetryCooldownMs));

    void SendJoin(JoinSource source)
    {
        var run = StageParams().Add("required_wins", RequiredWins).Add("pot", GrandPrizePot)
            .Add("target_winners", State.StepPlayerCounts![^1])
            .Add("stage_plan_json", LiveOpsJson.Write(State.StepPlayerCounts)).Add("run_number", State.RunCount)
            .Add("join_source",
                source switch { JoinSource.StartPopup => "start_popup", JoinSource.PlayPopup => "play_popup", _ => "debug" });
        if (State.RunCount == 1) LiveOpsAnalytics.Joined(AnalyticsContext, "manual", run);
        LiveOpsAnalytics.RunStarted(AnalyticsContext, run);
    }

    void SendWin(int completedLevel)
    {
        LiveOpsAnalytics.Progress(AnalyticsContext, Progress, 1, LevelController.SessionId,
            StageParams().Add("players_left", GetRemainingPlayers(Progress)).Add("completed_level", completedLevel));
        if (!HasPendingWin) return;
        LiveOpsAnalytics.StepReached(AnalyticsContext, StepId, StageIndex, StepType, RequiredWins, StageParams());
        SendRunEnded(
            "won", StageParams().Add("winners", WinnersCount).Add("reward", RewardAmount).Add("run_number", State.RunCount));
    }

    /// <summary>The end of an undecided run and of the day, each once.</summary>
    void SendDayEnd(bool isDebug)
    {
        if (IsJoined && !State.RunEndSent)
        {
            State.RunEndSent = true;
            Save();
            SendRunEnded("expired", Marked(StageParams().Add("run_number", State.RunCount), isDebug));
        }
        if (State.CompletedSent) return;
        State.CompletedSent = true;
        Save();
        int cleared = Math.Min(Config.StageCount, StageIndex + (HasPendingWin ? 1 : 0));
        bool hasFinished = IsJoined ? HasPendingWin : State.RunStageIndex < StageIndex;
        int? lastStep = State.RunCount < 1 ? null : IsJoined ? Progress : State.SettledProgress;
        var day =
            new LiveOpsParams().Add("stages_cleared", cleared).Add("coins_won", State.CoinsWon).Add("run_count", State.RunCount)
            .AddNullable("winners", lastStep == null ? null : Math.Max(1, BotWinners + (hasFinished ? 1 : 0)));
        LiveOpsAnalytics.Completed(AnalyticsContext, !isDebug,
            cleared >= Math.Max(1, Config.StageCount) ? "completed" : "expired", null, lastStep, lastStep, null,
            HasPendingWin, HasPendingWin ? State.RewardGrantId : null, Marked(day, isDebug));
    }

    static LiveOpsParams Marked(LiveOpsParams parameters, bool isDebug) => isDebug ? parameters.Add("debug", true) : parameters;
}
