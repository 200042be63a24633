namespace Core.LiveOps.RoadRunner;

/// <summary>The ladder in the menu: time left, the chests that wait, and a ring that climbs towards the next.</summary>
public sealed class RoadRunnerEventButton : LiveOpsMenuButton<RoadRunnerEventController>
{
    [Authored] RoadRunnerEventProgressAnimator m_progressAnimator = null!;

    int m_waitingChests;

    protected override bool HasResult => Feature.HasPendingEndRewards && !Feature.ResultsClaimPending;
    protected override int PointsToCollect => Feature.Unseen.CollectFrom != null && !Feature.NeedsStartIntro ? 1 : 0;

    /// <summary>A chest is counted only when the ring has reached it.</summary>
    protected override int BadgeCount =>
        m_progressAnimator.IsPlaying || Feature.Unseen.CollectFrom != null ? m_waitingChests : m_waitingChests = Feature.ClaimableSteps.Count;

    public override async Promise PlayLevelWinCollectAsync()
    {
        await base.PlayLevelWinCollectAsync();
        if (Feature.Unseen.CollectFrom is not { } from) return;
        Feature.Unseen.CollectFrom = null;
        if (this != null && m_progressAnimator.Owner.IsActive) m_progressAnimator.ClimbAsync(from).Forget();
    }

    protected override void OnTapped()
    {
        if (Feature.HasPendingEndRewards)
        {
            LiveOpsSessionPhase.MarkPlayerResolve(RoadRunnerEventController.QueueKey);
            MenuFlows.Enqueue<RoadRunnerResultSequence>();
        }
        else Hub.RoadRunnerUI.Show();
    }
}
