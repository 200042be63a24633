/*
 * Builds the journey's analytics events from what JourneyService holds at the moment of each call,
 * so the order of state changes and reports in the service matters. The service decides when to
 * report, and its saved content versions keep the start and the completion from being sent twice.
 * Only the two view reports last between calls, each pairing an opening with its closing.
 */
using Core.Analytics;
using Core.Analytics.LiveOps;

namespace Core.LiveOps.Journey;

/// <summary>The analytics events of the ladder and its screens.</summary>
sealed class JourneyReports(JourneyService journey)
{
    const string StepType = "step";

    readonly LiveOpsViewReport m_screen = new("main"), m_results = new("results");

    /// <summary>
    /// Built anew each time because the id follows the ladder's content version: version 3 gives
    /// "journey_v3".
    /// </summary>
    LiveOpsContext Context => new(JourneyService.LiveOpsName, journey.LiveOpsId);

    /// <summary>
    /// Claimed counts reached rungs, paid or not. With rungs at levels 5, 10 and 15, a player at 10
    /// and payouts through 5, claimed is 2, claimable is 1 unless that rung is silent, and the
    /// frontier is index 1 before its mapping to the source.
    /// </summary>
    LiveOpsParams ScreenParams => LiveOpsParams.Create().Add("claimed_count", journey.ClaimedCount)
        .Add("claimable_count", journey.ClaimableCount)
        .Add("frontier_index", journey.Ladder.SourceIndexOf(journey.FrontierIndex()));

    public void ScreenOpened(OpenCause cause) =>
        m_screen.Opened(Context, cause, journey.HasPresentablePendingClaims, ScreenParams);

    public void ScreenClosed(bool animationFinished) => m_screen.Closed(animationFinished, ScreenParams);

    public void ResultsOpened(string metaId) =>
        m_results.Opened(Context, OpenCause.Auto, hasAnimation: true, LiveOpsParams.Create().Add("meta_id", metaId));

    public void ResultsClosed() => m_results.Closed(animationFinished: true, m_results.Opening);

    /// <summary>The player takes part from the start.</summary>
    public void Started()
    {
        // An empty ladder reads its top level as int.MaxValue, so null is reported instead.
        int rungs = journey.MilestoneCount;
        var parameters = LiveOpsParams.Create().Add("content_version", journey.ContentVersion).Add("milestone_count", rungs)
            .AddNullable("ladder_top_level", rungs > 0 ? journey.LadderTopLevel : null).Add("player_level", journey.PlayerLevel);
        LiveOpsAnalytics.Start(Context, parameters);
        LiveOpsAnalytics.Joined(Context, "auto", parameters);
    }

    public void RungReached(MilestoneData rung) => LiveOpsAnalytics.StepReached(
        Context, rung.Id, journey.Ladder.SourceIndexOf(rung), StepType, rung.UnlockLevel,
        KindOf(rung).Add("meta_id", rung.MetaId));

    /// <summary>
    /// The grant id is the one the payout used, which ties the two together. A meta rung pays no
    /// rewards, so it reports null.
    /// </summary>
    public void RungClaimed(MilestoneData rung, string grantId, bool isAutoClaim) => LiveOpsAnalytics.StepCompleted(
        Context, rung.Id, journey.Ladder.SourceIndexOf(rung), StepType, isAutoClaim, rung.IsMeta ? null : rung.Rewards, grantId,
        KindOf(rung).Add("item_id", rung.MetaId).Add("unlock_level", rung.UnlockLevel));

    /// <summary>The whole ladder is paid.</summary>
    public void Completed() => LiveOpsAnalytics.Completed(
        Context, timeFinished: false, "completed", userRank: null, userScore: null,
        journey.Ladder.SourceIndexOf(journey.MilestoneCount - 1), rewardsGrantedHere: null, rewardPending: false, grantId: null,
        LiveOpsParams.Create().Add("content_version", journey.ContentVersion).Add("player_level", journey.PlayerLevel));

    static LiveOpsParams KindOf(MilestoneData rung) => LiveOpsParams.Create().Add("kind", rung.IsMeta ? "meta" : "regular");
}
