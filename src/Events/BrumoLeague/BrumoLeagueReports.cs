using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Shop.Data;
using static Core.LiveOps.BrumoLeague.BrumoLeagueTiers;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The analytics events of the league and its screens.</summary>
sealed class BrumoLeagueReports(BrumoLeagueService league)
{
    public const string RankRewardId = "rank_reward";

    const string IntroView = "intro", ResultsView = "results";

    readonly LiveOpsViewReport m_results = new(ResultsView);

    (LiveOpsViewReport Report, string ViewType, string League)? m_openScreen;

    BrumoLeagueState State => league.State;

    string ReportedLeague => Id(State.Settled ? State.ResultFromTier : State.Tier);

    LiveOpsContext Context => new(league.FeatureKey, State.HasLobby ? State.EventId : league.RunningWeekId,
        State.HasLobby ? $"{State.EventId}_{ReportedLeague}" : null, LiveOpsVariants.BrumoLeague(ReportedLeague));

    string OutcomeDetail => State.ResultOutcome switch
    {
        BrumoLeagueOutcome.RankUp => "rank_up",
        BrumoLeagueOutcome.RankDown => "rank_down",
        BrumoLeagueOutcome.Stayed => "stayed",
        _ => "none",
    };

    public void ScreenOpened(OpenCause openCause)
    {
        string viewType = league.NeedsIntro ? IntroView
            : State.ResultStage == BrumoLeagueResultStage.EventScreen ? ResultsView : "main";
        var report = new LiveOpsViewReport(viewType, isTutorial: league.NeedsIntro);
        m_openScreen = (report, viewType, ReportedLeague);
        report.Opened(Context, openCause, hasAnimation: false, ScreenParams(ReportedLeague).Add("points", State.Points)
            .Add("rank", State.HasLobby ? league.GetPlayerRank() : 0).Add("first_open_of_week", league.LastOpenWasFirstOfWeek)
            .Add("has_lobby", State.HasLobby));
    }

    public void ScreenClosed(bool animationFinished)
    {
        if (m_openScreen is not var (report, _, shownLeague)) return;
        m_openScreen = null;
        report.Closed(animationFinished, ScreenParams(shownLeague));
    }

    public void IntroClosed()
    {
        if (m_openScreen?.ViewType == IntroView)
        {
            ScreenClosed(animationFinished: true);
            return;
        }

        LiveOpsAnalytics.PopupCloseClicked(Context, IntroView, LiveOpsAnalytics.Method(OpenCause.Manual), hasAnimation: false,
            isTutorial: true, isAnimationFinished: true, ScreenParams(ReportedLeague));
    }

    public void ResultsOpened(string? screen)
    {
        if (!State.Settled) return;
        var result = LiveOpsParams.Create().Add("screen", screen).Add("outcome_detail", OutcomeDetail)
            .Add("league", Id(State.ResultFromTier)).Add("new_league", Id(State.ResultToTier))
            .Add("by_inactivity", State.ResultByInactivity).Add("reason", State.HasLobby ? null : "awaited_weeks");
        m_results.Opened(Context, OpenCause.Auto, hasAnimation: league.HasPendingRewards, result);
    }

    public void ResultsClosed() => m_results.Closed(animationFinished: true, m_results.Opening);

    /// <param name="history">Says what has happened since the week before.</param>
    LiveOpsParams StartParams(BrumoLeagueState history, string? seededLeague) => LiveOpsParams.Create()
        .Add("league", Id(State.Tier)).Add("lobby_size", league.LobbySize).Add("promote_count", league.PromoteCount)
        .Add("demote_count", league.DemoteCount).Add("is_unlock_week", history.UnlockStartPending)
        .AddNullable("completed_level", history.UnlockStartPending ? history.UnlockCompletedLevel : null)
        .Add("missed_weeks", history.MissedWeeksForNextStart).Add("inactivity_demotions", history.InactivityForNextStart)
        .Add("from_league", history.FromLeagueForNextStart >= 0 ? Id(Clamp(history.FromLeagueForNextStart)) : null)
        .Add("seeded_league", seededLeague);

    public void Started(string? seededLeague, string joinMethod)
    {
        LiveOpsAnalytics.Start(Context, StartParams(State, seededLeague));
        LiveOpsAnalytics.Joined(Context, joinMethod, LiveOpsParams.Create().Add("league", Id(State.Tier)));
    }

    public void StartedInOlderVersion() =>
        LiveOpsAnalytics.Start(Context, StartParams(new BrumoLeagueState(), null).Add("migrated", true));

    public void Progressed(int completedLevel, LevelDifficulty difficulty, int gain) =>
        LiveOpsAnalytics.Progress(Context, State.Points, gain, CurrentAttempt.Id, LiveOpsParams.Create()
            .Add("completed_level", completedLevel).Add("difficulty", (int)difficulty).Add("league", Id(State.Tier))
            .Add("rank", league.GetPlayerRank()).Add("points_for_win", league.LastWinPoints));

    /// <param name="wasExcluded">The player was excluded before this week already.</param>
    public void Completed(int missedWeeks, bool wasExcluded)
    {
        string outcome = State.Excluded && !wasExcluded ? "excluded"
            : !State.Participated ? "expired"
            : State.ResultOutcome switch
            {
                BrumoLeagueOutcome.RankUp => "won",
                BrumoLeagueOutcome.RankDown => "lost",
                _ => "completed",
            };
        LiveOpsAnalytics.Completed(Context, timeFinished: true, outcome, State.Participated ? State.FinalRank : null,
            State.ResultPoints, lastStep: null, rewardsGrantedHere: null, league.HasPendingRewards, State.PendingRewardsGrantId,
            LiveOpsParams.Create()
                .Add("league", Id(State.ResultFromTier)).Add("new_league", Id(State.ResultToTier))
                .Add("outcome_detail", OutcomeDetail).Add("by_inactivity", State.ResultByInactivity)
                .Add("lobby_size", league.LobbySize).Add("missed_weeks", missedWeeks)
                .Add("inactivity_demotions", State.InactivityDemotions).Add("rewards_first", State.ResultRewardsFirst));
    }

    public void Paid(List<ShopReward> rewards, bool isAutoClaim) =>
        LiveOpsAnalytics.StepCompleted(Context, RankRewardId, null, "final", isAutoClaim, rewards, State.PendingRewardsGrantId,
            LiveOpsParams.Create().Add("league", Id(State.ResultFromTier)).Add("rank", State.FinalRank));

    static LiveOpsParams ScreenParams(string league) => LiveOpsParams.Create().Add("screen", "leaderboard").Add("league", league);
}
