using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;

namespace Core.LiveOps.PowerPlay;

/// <summary>The analytics events of the race and its screens.</summary>
sealed class PowerPlayReports(PowerPlayEventController race)
{
    const string JoinBonus = PowerPlayEventController.JoinBonus, RankReward = PowerPlayEventController.RankReward;
    const long MinuteMs = TimeSpan.MillisecondsPerMinute;

    readonly LiveOpsViewReport m_intro = new("intro"), m_main = new("main"), m_results = new("results");
    string? m_mainLayout;

    /// <summary>Names the running session, and without one the day.</summary>
    public LiveOpsContext Context => new(race.FeatureKey, State.WindowId, State.RunId,
        State.SessionTierIndex >= 0 ? LiveOpsVariants.PowerPlay(State.SessionTierIndex) : null, State.RunId);

    PowerPlayState State => race.State;

    LiveOpsContext PendingResultContext =>
        new(race.FeatureKey, State.PendingResultWindowId, State.PendingResultRunId, RunId: State.PendingResultRunId);

    LiveOpsParams IntroParams => LiveOpsParams.Create()
        .Add("on_cooldown", race.IsOnCooldown).Add("won_session_count", State.WonSessionCount)
        .Add("minutes_left", race.WindowJoinableRemainingMs / MinuteMs)
        .Add("join_surface", PowerPlayEventController.JoinSurfaceStartPopup);

    LiveOpsParams WinCountParams =>
        LiveOpsParams.Create().Add("won_session_count", State.WonSessionCount).Add("max_win_count", race.MaxWinCount);

    public void IntroOpened(OpenCause cause)
    {
        if (race.HasWindow) m_intro.Opened(Context, cause, hasAnimation: false, IntroParams);
    }

    public void IntroJoined() => m_intro.Joined(IntroParams);

    public void IntroClosed() => m_intro.Closed(animationFinished: true, IntroParams);

    public void ScreenOpened(OpenCause cause)
    {
        if (!race.HasWindow) return;
        (m_mainLayout, int score, int rank) = race.IsSessionLive
            ? ("active", race.SessionScore, race.PlayerRank) : ("completed", State.ResolveScore, State.ResolveRank);
        m_main.Opened(Context, cause, hasAnimation: false,
            LiveOpsParams.Create().Add("layout", m_mainLayout).Add("session_score", score).Add("rank", rank));
    }

    public void ScreenClosed() => m_main.Closed(animationFinished: true, LiveOpsParams.Create().Add("layout", m_mainLayout));

    public void ResultsOpened(string? screen)
    {
        var context = screen == RankReward ? PendingResultContext : Context;
        if (!string.IsNullOrEmpty(context.InstanceId))
            m_results.Opened(context, OpenCause.Auto, hasAnimation: true, LiveOpsParams.Create().Add("screen", screen));
    }

    public void ResultsClosed() => m_results.Closed(animationFinished: true, m_results.Opening);

    public void WindowStarted(bool migrated) => LiveOpsAnalytics.Start(Context, LiveOpsParams.Create()
        .Add("unlock_level", race.UnlockLevel).Add("max_win_count", race.MaxWinCount)
        .Add("session_minutes", race.Settings.SessionDurationMinutes)
        .Add("join_bonus_minutes", race.Settings.JoinInfiniteLivesMinutes).Add("debug_window", race.UsesDebugWindow)
        .AddIfTrue("migrated", migrated));

    /// <param name="timeFinished">The day is over, or has too little time left for another session.</param>
    /// <param name="finishedEarly">The player has used up the day's sessions before its end.</param>
    public void WindowCompleted(bool timeFinished, bool finishedEarly)
    {
        string outcome = State.WonSessionCount > 0 ? "won" : State.JoinedWindow ? "lost" : "expired";
        bool isOwed = race.NeedsResultPresentation && !State.PendingResultRewardClaimed
            && State.PendingResultWindowId == State.WindowId;
        LiveOpsAnalytics.Completed(Context, timeFinished, outcome, userRank: null, State.WonSessionCount,
            lastStep: null, rewardsGrantedHere: null, isOwed, isOwed ? State.PendingResultGrantId : null,
            WinCountParams.Add("sessions_played", State.SessionCount).Add("finished_early", finishedEarly));
    }

    public void SessionStarted(bool isFirst, string joinSurface)
    {
        if (isFirst) LiveOpsAnalytics.Joined(Context, "manual", Field().Add("join_surface", joinSurface));
        LiveOpsAnalytics.RunStarted(Context, Field().Add("won_session_count", State.WonSessionCount)
            .Add("session_number", State.SessionCount).Add("tier_index", State.SessionTierIndex));

        LiveOpsParams Field() => LiveOpsParams.Create()
            .Add("bot_count", State.Bots.Count).Add("minutes_left_in_window", race.WindowRemainingMs / MinuteMs);
    }

    public void JoinBonusPaid(List<Reward> bonus) =>
        LiveOpsAnalytics.StepCompleted(Context, JoinBonus, null, JoinBonus, isAutoClaim: true, bonus, State.JoinBonusGrantId);

    public void Progressed(int completedLevel, LevelDifficulty difficulty) =>
        LiveOpsAnalytics.Progress(Context, race.SessionScore, race.LastWinPoints, CurrentAttempt.Id,
            LiveOpsParams.Create().Add("difficulty", (int)difficulty).Add("rank", race.PlayerRank)
                .Add("completed_level", completedLevel));

    /// <param name="session">Its <see cref="Context"/> while it ran.</param>
    public void SessionEnded(LiveOpsContext session, long endMs, bool isTruncated)
    {
        long now = TimeUtility.UnixMilliseconds;
        LiveOpsAnalytics.RunEnded(
            session, State.ResolveWasSuccess ? "won" : "lost", State.ResolveScore, State.ResolveRank, lastStep: null,
            WinCountParams.Add("truncated_by_window", isTruncated)
                .Add("finished_window", State.WindowFinished && now < State.WindowEndMs)
                .Add("settle_latency_ms", now - endMs));
    }

    public void PrizePaid(List<Reward> rewards) =>
        LiveOpsAnalytics.StepCompleted(PendingResultContext, RankReward, null, "final", isAutoClaim: true, rewards,
            State.PendingResultGrantId, LiveOpsParams.Create().Add("rank", State.PendingResultRank));
}
