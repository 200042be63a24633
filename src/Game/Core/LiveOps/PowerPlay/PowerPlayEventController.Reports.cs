using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Economy;

namespace Core.LiveOps.PowerPlay;

/// <summary>The analytics events of the race and its screens.</summary>
public sealed partial class PowerPlayEventController
{
    readonly LiveOpsViewReport m_intro = new("intro"), m_main = new("main"), m_results = new("results");
    string? m_mainLayout, m_resultsScreen;

    LiveOpsContext Context => new(FeatureKey, WindowId, State.RunId,
        State.SessionTierIndex >= 0 ? LiveOpsVariants.PowerPlay(State.SessionTierIndex) : null, State.RunId);

    LiveOpsContext PendingResultContext =>
        new(FeatureKey, State.PendingResultWindowId, State.PendingResultRunId, RunId: State.PendingResultRunId);

    LiveOpsParams StartParams => LiveOpsParams.Create().Add("unlock_level", UnlockLevel).Add("max_win_count", MaxWinCount)
        .Add("session_minutes", Settings.SessionDurationMinutes).Add("join_bonus_minutes", Settings.JoinInfiniteLivesMinutes)
        .Add("debug_window", UsesDebugWindow);

    LiveOpsParams IntroParams => LiveOpsParams.Create().Add("on_cooldown", IsOnCooldown).Add("won_session_count", WonSessionCount)
        .Add("minutes_left", WindowJoinableRemainingMs / MinuteMs).Add("join_surface", JoinSurfaceStartPopup);

    LiveOpsParams ResultsParams => LiveOpsParams.Create().Add("screen", m_resultsScreen);
    LiveOpsParams WinCountParams =>
        LiveOpsParams.Create().Add("won_session_count", WonSessionCount).Add("max_win_count", MaxWinCount);

    public void NotifyStartPopupOpened(OpenCause cause)
    {
        if (HasWindow) m_intro.Opened(Context, cause, hasAnimation: false, IntroParams);
    }

    public void NotifyStartPopupJoinClicked() => m_intro.Joined(IntroParams);

    public void NotifyStartPopupCloseClicked() => m_intro.Closed(animationFinished: true, IntroParams);

    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!HasWindow) return;
        (m_mainLayout, int score, int rank) =
            IsSessionLive ? ("active", SessionScore, PlayerRank) : ("completed", State.ResolveScore, ResolveRank);
        m_main.Opened(Context, cause, hasAnimation: false,
            LiveOpsParams.Create().Add("layout", m_mainLayout).Add("session_score", score).Add("rank", rank));
    }

    public void NotifyScreenClosed() =>
        m_main.Closed(animationFinished: true, LiveOpsParams.Create().Add("layout", m_mainLayout));

    public void NotifyResultsOpened(string? screen)
    {
        m_resultsScreen = screen;
        var context = screen == RankReward ? PendingResultContext : Context;
        if (!string.IsNullOrEmpty(context.InstanceId))
            m_results.Opened(context, OpenCause.Auto, hasAnimation: true, ResultsParams);
    }

    public void NotifyResultsClosed() => m_results.Closed(animationFinished: true, ResultsParams);

    void ReportSessionStarted(bool isFirst, string joinSurface)
    {
        if (isFirst) LiveOpsAnalytics.Joined(Context, "manual", Field().Add("join_surface", joinSurface));
        LiveOpsAnalytics.RunStarted(Context, Field().Add("won_session_count", WonSessionCount)
            .Add("session_number", State.SessionCount).Add("tier_index", State.SessionTierIndex));

        LiveOpsParams Field() =>
            LiveOpsParams.Create().Add("bot_count", State.Bots.Count).Add("minutes_left_in_window", WindowRemainingMs / MinuteMs);
    }

    void ReportProgress(int completedLevel, LevelDifficulty difficulty) =>
        LiveOpsAnalytics.Progress(Context, SessionScore, LastWinPoints, CurrentAttempt.Id,
            LiveOpsParams.Create().Add("difficulty", (int)difficulty).Add("rank", PlayerRank)
                .Add("completed_level", completedLevel));

    void ReportSessionEnded(LiveOpsContext context, long endMs, bool isTruncated) =>
        LiveOpsAnalytics.RunEnded(
            context, State.ResolveWasSuccess ? "won" : "lost", State.ResolveScore, ResolveRank, lastStep: null,
            WinCountParams.Add("truncated_by_window", isTruncated)
                .Add("finished_window", State.WindowFinished && NowMs < WindowEndMs)
                .Add("settle_latency_ms", NowMs - endMs));

    void SendWindowCompletedIfDue()
    {
        if (!HasWindow || State.CompletedSent || IsSessionLive || IsWindowLive) return;
        State.CompletedSent = true;
        Save();
        string outcome = WonSessionCount > 0 ? "won" : State.JoinedWindow ? "lost" : "expired";
        bool isOwed = NeedsResultPresentation && !State.PendingResultRewardClaimed && State.PendingResultWindowId == WindowId;
        LiveOpsAnalytics.Completed(Context, IsWindowExpired || IsWindowPastCutoff, outcome, userRank: null, WonSessionCount,
            lastStep: null, rewardsGrantedHere: null, isOwed, isOwed ? State.PendingResultGrantId : null,
            WinCountParams.Add("sessions_played", State.SessionCount)
                .Add("finished_early", IsWindowExhausted && !IsWindowExpired));
    }

    /// <summary>Completes a window that a version without analytics has saved.</summary>
    void BackfillAnalyticsState()
    {
        bool lacksStart = !State.AnalyticsStartSent, lacksRunId = State.SessionActive && string.IsNullOrEmpty(State.RunId);
        bool lacksTier = State is { SessionActive: true, SessionTierIndex: < 0, Bots.Count: > 0 };
        bool lacksGrantId =
            NeedsResultPresentation && !State.PendingResultRewardClaimed && string.IsNullOrEmpty(State.PendingResultGrantId);
        if (!HasWindow || !(lacksStart || lacksRunId || lacksTier || lacksGrantId)) return;

        State.AnalyticsStartSent = true;
        if (lacksRunId) State.RunId = $"{WindowId}_{SessionStartMs}";
        if (lacksTier) State.SessionTierIndex = State.Bots[0].TierIndex;
        if (lacksGrantId) State.PendingResultGrantId = GrantIds.New();
        Save();
        if (lacksStart) LiveOpsAnalytics.Start(Context, StartParams.Add("migrated", true));
    }
}
