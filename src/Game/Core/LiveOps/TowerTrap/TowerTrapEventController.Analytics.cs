using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Gameplay;

namespace Core.LiveOps.TowerTrap;

/// <summary>What is reported of days, runs and screens. A close repeats the parameters of its opening.</summary>
public sealed partial class TowerTrapEventController
{
    readonly LiveOpsViewReport m_intro = new("intro"), m_matchmaking = new("intro"), m_screen = new("main"), m_results = new("results");
    readonly LiveOpsViewReport m_info = new("intro", isTutorial: true);
    LiveOpsParams? m_introParams, m_screenParams, m_resultsParams;

    string StepId => $"stage_{StageIndex + 1}";
    string StepType => StageIndex < Config.StageCount - 1 ? "step" : "final";
    LiveOpsContext DayContext => new(FeatureKey, State.CycleId, Variant: Variant(State.DayConfigVersion));

    LiveOpsContext Context => RunId?.StartsWith(State.CycleId + "_", StringComparison.Ordinal) == true
        ? new(FeatureKey, State.CycleId, RunId, Variant(State.RunConfigVersion), RunId) : DayContext;

    public void NotifyStartPopupOpened(OpenCause cause) => m_intro.Opened(DayContext, cause, hasAnimation: false, m_introParams =
        StageParams().Add("screen", "start").Add("on_cooldown", RetryCooldownRemainingMs > 0).Add("pot", GrandPrizePot));

    public void NotifyStartPopupJoinClicked() => m_intro.Joined(m_introParams);

    public void NotifyStartPopupCloseClicked() => m_intro.Closed(true, m_introParams);

    public void NotifyMatchmakingOpened() => m_matchmaking.Opened(Context, OpenCause.Auto, hasAnimation: true, Named("matchmaking"));

    public void NotifyMatchmakingClosed(bool animationFinished) => m_matchmaking.Closed(animationFinished, Named("matchmaking"));

    public void NotifyScreenOpened(OpenCause cause) => m_screen.Opened(Context, cause, HasOwedHops || EndsInFall, m_screenParams =
        StageParams().Add("progress", Progress).Add("players_left", GetPlayersLeft(Progress)).Add("resolving", Outcome != null));

    public void NotifyScreenClosed(bool animationFinished) => m_screen.Closed(animationFinished, m_screenParams);

    public void NotifyResultsOpened() => m_results.Opened(Context, OpenCause.Auto, hasAnimation: true,
        m_resultsParams = new LiveOpsParams().Add("reward", RewardAmount).Add("winners", WinnersCount));

    public void NotifyResultsClosed() => m_results.Closed(true, m_resultsParams);

    public void NotifyInfoOpened() => m_info.Opened(Context, OpenCause.Manual, hasAnimation: false, Named("info"));

    public void NotifyInfoClosed() => m_info.Closed(true, Named("info"));

    static LiveOpsParams Named(string screen) => new LiveOpsParams().Add("screen", screen);

    static string Variant(int pinned) => LiveOpsVariants.TowerTrap(pinned >= 1 ? pinned : TowerTrapConfig.ConfigVersion);

    LiveOpsParams StageParams() => new LiveOpsParams().Add("stage_index", StageIndex);

    string OfAllStages(Func<int, int> value) => LiveOpsJson.Write(Enumerable.Range(0, Config.StageCount).Select(value));

    void SendStart() => LiveOpsAnalytics.Start(DayContext, new LiveOpsParams().Add("lobby_size", LobbySize).Add("unlock_level", UnlockLevel)
        .Add("duration_ms", State.CycleEndMs - State.CycleStartMs).Add("stage_count", Config.StageCount)
        .Add("stage_wins_json", OfAllStages(Config.GetRequiredWins)).Add("stage_pots_json", OfAllStages(Config.GetGrandPrizePot))
        .Add("retry_cooldown_ms", Config.LostRetryCooldownMs));

    void SendJoin(JoinSource source)
    {
        var run = StageParams().Add("required_wins", RequiredWins).Add("pot", GrandPrizePot).Add("target_winners", State.StepPlayerCounts![^1])
            .Add("stage_plan_json", LiveOpsJson.Write(State.StepPlayerCounts)).Add("run_number", State.RunCount)
            .Add("join_source", source switch { JoinSource.StartPopup => "start_popup", JoinSource.PlayPopup => "play_popup", _ => "debug" });
        if (State.RunCount == 1) LiveOpsAnalytics.Joined(Context, "manual", run);
        LiveOpsAnalytics.RunStarted(Context, run);
    }

    void SendWin(int completedLevel)
    {
        LiveOpsAnalytics.Progress(Context, Progress, 1, LevelController.SessionId,
            StageParams().Add("players_left", GetPlayersLeft(Progress)).Add("completed_level", completedLevel));
        if (!HasPendingWin) return;
        LiveOpsAnalytics.StepReached(Context, StepId, StageIndex, StepType, RequiredWins, StageParams());
        SendRunEnded("won", StageParams().Add("winners", WinnersCount).Add("reward", RewardAmount).Add("run_number", State.RunCount));
    }

    void SendRunEnded(string outcome, LiveOpsParams parameters) => LiveOpsAnalytics.RunEnded(Context, outcome, Progress, null, Progress, parameters);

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
        var day = new LiveOpsParams().Add("stages_cleared", cleared).Add("coins_won", State.CoinsWon).Add("run_count", State.RunCount)
            .AddNullable("winners", lastStep == null ? null : Math.Max(1, BotWinners + (hasFinished ? 1 : 0)));
        LiveOpsAnalytics.Completed(Context, !isDebug, cleared >= Math.Max(1, Config.StageCount) ? "completed" : "expired", null, lastStep,
            lastStep, null, HasPendingWin, HasPendingWin ? State.RewardGrantId : null, Marked(day, isDebug));
    }

    static LiveOpsParams Marked(LiveOpsParams parameters, bool isDebug) => isDebug ? parameters.Add("debug", true) : parameters;
}
