/*
 * Reports the league's life to analytics: its start, progress, completion and payout, and the
 * opening and closing of its screens. An opening stores what its closing will need, in
 * m_openScreen for the main screen and in m_resultsParams for the results. Opening the screen is
 * more than a report, since it can also mark the player as taking part and acknowledge the new
 * week. Most values are read from the live state at the moment of sending, so a report has to go
 * out before the data it describes is cleared.
 */
using Core.Analytics;
using Core.Analytics.LiveOps;
using Core.Shop.Data;
using static Core.LiveOps.BrumoLeague.BrumoLeagueTiers;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The analytics events of the league and its screens.</summary>
public sealed partial class BrumoLeagueService
{
    const string IntroView = "intro", ResultsView = "results";

    readonly LiveOpsViewReport m_results = new(ResultsView);

    (LiveOpsViewReport Report, string ViewType, string League)? m_openScreen;
    /// <summary>
    /// Kept from the opening, so that the closing sends the same values even if the state has
    /// changed in between.
    /// </summary>
    LiveOpsParams? m_resultsParams;

    public bool LastOpenWasFirstOfWeek { get; private set; }

    /// <summary>
    /// A settled week is reported under the league that its result started from, because Tier may
    /// already be a different one.
    /// </summary>
    string ReportedLeague => Id(State.Settled ? ResultFromTier : Tier);

    /// <summary>
    /// Without a lobby the running week's id is used, and the id that combines week and league is
    /// left out.
    /// </summary>
    LiveOpsContext Context => new(FeatureKey, HasLobby ? EventId : RunningWeekId, HasLobby ? $"{EventId}_{ReportedLeague}" : null,
        LiveOpsVariants.BrumoLeague(ReportedLeague));

    string OutcomeDetail => ResultOutcome switch
    {
        BrumoLeagueOutcome.RankUp => "rank_up",
        BrumoLeagueOutcome.RankDown => "rank_down",
        BrumoLeagueOutcome.Stayed => "stayed",
        _ => "none",
    };

    /// <summary>A look at the table counts as taking part, which spares the player the demotion for inactivity.</summary>
    public void NotifyScreenOpened(OpenCause openCause)
    {
        // Comes first, so that the flags below are read after any change that the tick makes.
        Tick();
        bool joinsIn = HasActiveLobby && !HasParticipated && BrumoLeagueConfig.ScreenOpenCountsAsActivity;
        if (joinsIn) State.Participated = true;
        // Remembered before the week is acknowledged, because the report further down still needs
        // it.
        LastOpenWasFirstOfWeek = IsWeekUnseen;
        if (LastOpenWasFirstOfWeek) AcknowledgeWeekStart();
        else if (joinsIn) SaveAndNotify();

        // The intro takes precedence over results that are waiting on the same screen.
        string viewType = NeedsIntro ? IntroView : ResultStage == BrumoLeagueResultStage.EventScreen ? ResultsView : "main";
        var report = new LiveOpsViewReport(viewType, isTutorial: NeedsIntro);
        // Stores the league too, so that the closing names the same one even if the tier changes
        // while the screen is open.
        m_openScreen = (report, viewType, ReportedLeague);
        report.Opened(Context, openCause, hasAnimation: false, ScreenParams(ReportedLeague).Add("points", Points)
            .Add("rank", HasLobby ? GetPlayerRank() : 0).Add("first_open_of_week", LastOpenWasFirstOfWeek)
            .Add("has_lobby", HasLobby));
    }

    public void NotifyScreenClosed(bool animationFinished)
    {
        // A closing without an opening is ignored. The field is cleared before sending, so a
        // second closing reports nothing.
        if (m_openScreen is not var (report, _, league)) return;
        m_openScreen = null;
        report.Closed(animationFinished, ScreenParams(league));
    }

    public void NotifyResultsOpened(string? screen)
    {
        // Before the week is settled there is no result to report.
        if (!State.Settled) return;
        m_resultsParams = LiveOpsParams.Create().Add("screen", screen).Add("outcome_detail", OutcomeDetail)
            .Add("league", Id(ResultFromTier)).Add("new_league", Id(ResultToTier)).Add("by_inactivity", ResultByInactivity)
            .Add("reason", HasLobby ? null : "awaited_weeks");
        m_results.Opened(Context, OpenCause.Auto, hasAnimation: HasPendingRewards, m_resultsParams);
    }

    public void NotifyResultsClosed() => m_results.Closed(animationFinished: true, m_resultsParams);

    static LiveOpsParams ScreenParams(string league) => LiveOpsParams.Create().Add("screen", "leaderboard").Add("league", league);

    /// <param name="history">Says what has happened since the week before.</param>
    LiveOpsParams StartParams(BrumoLeagueState history, string? seededLeague) => LiveOpsParams.Create()
        .Add("league", Id(Tier)).Add("lobby_size", LobbySize).Add("promote_count", PromoteCount).Add("demote_count", DemoteCount)
        .Add("is_unlock_week", history.UnlockStartPending)
        .AddNullable("completed_level", history.UnlockStartPending ? history.UnlockCompletedLevel : null)
        .Add("missed_weeks", history.MissedWeeksForNextStart).Add("inactivity_demotions", history.InactivityForNextStart)
        .Add("from_league", history.FromLeagueForNextStart >= 0 ? Id(Clamp(history.FromLeagueForNextStart)) : null)
        .Add("seeded_league", seededLeague);

    void ReportStart(LiveOpsParams parameters, string joinMethod)
    {
        LiveOpsAnalytics.Start(Context, parameters);
        LiveOpsAnalytics.Joined(Context, joinMethod, LiveOpsParams.Create().Add("league", Id(Tier)));
    }

    /// <summary>
    /// A blank state serves as the history, so nothing about earlier weeks is taken from the
    /// current one.
    /// </summary>
    void ReportMigratedStart() =>
        LiveOpsAnalytics.Start(Context, StartParams(new BrumoLeagueState(), null).Add("migrated", true));

    void ReportProgress(int completedLevel, LevelDifficulty difficulty, int gain) =>
        LiveOpsAnalytics.Progress(Context, Points, gain, CurrentAttempt.Id, LiveOpsParams.Create()
            .Add("completed_level", completedLevel).Add("difficulty", (int)difficulty).Add("league", Id(Tier))
            .Add("rank", GetPlayerRank()).Add("points_for_win", LastWinPoints));

    void ReportCompleted(int missedWeeks, bool wasExcluded)
    {
        // The first match wins. An exclusion counts only if it is new with this result; a player
        // excluded before falls through to the other cases. A player who didn't take part is
        // "expired" even when ranked in the demotion zone, while outcome_detail still says
        // "rank_down".
        string outcome = State.Excluded && !wasExcluded ? "excluded"
            : !HasParticipated ? "expired"
            : ResultOutcome switch
            {
                BrumoLeagueOutcome.RankUp =>
                "won",
                BrumoLeagueOutcome.RankDown => "lost",
                _ => "completed"
            };
        // The rank is left out for a player who didn't take part, though the points are still
        // sent.
        LiveOpsAnalytics.Completed(Context, timeFinished: true, outcome, HasParticipated ? ResultRank : null, ResultPoints,
            lastStep: null, rewardsGrantedHere: null, HasPendingRewards, State.PendingRewardsGrantId, LiveOpsParams.Create()
                .Add("league", Id(ResultFromTier)).Add("new_league", Id(ResultToTier)).Add("outcome_detail", OutcomeDetail)
                .Add("by_inactivity", ResultByInactivity).Add("lobby_size", LobbySize).Add("missed_weeks", missedWeeks)
                .Add("inactivity_demotions", State.InactivityDemotions).Add("rewards_first", ResultRewardsFirst));
    }

    /// <summary>
    /// Reads the rank and the grant id from the stored result, so it must run before those are
    /// cleared. ReportCompleted sends the same id, which links the payout to the completion.
    /// </summary>
    void ReportPaid(List<ShopReward> rewards, bool isAutoClaim) =>
        LiveOpsAnalytics.StepCompleted(Context, RankRewardId, null, "final", isAutoClaim, rewards, State.PendingRewardsGrantId,
            LiveOpsParams.Create().Add("league", Id(ResultFromTier)).Add("rank", ResultRank));

    void ReportIntroClosed()
    {
        // An intro opened through NotifyScreenOpened is closed through its own report, so the two
        // form a pair. Any other intro has no open report and is sent as a click on a popup's
        // close button.
        if (m_openScreen?.ViewType == IntroView)
        {
            NotifyScreenClosed(animationFinished: true);
            return;
        }

        LiveOpsAnalytics.PopupCloseClicked(Context, IntroView, LiveOpsAnalytics.Method(OpenCause.Manual), hasAnimation: false,
            isTutorial: true, isAnimationFinished: true, ScreenParams(ReportedLeague));
    }
}
