using Core.UI;

namespace Core.LiveOps.RoadRunner;

/// <summary>The ladder in the menu: time left, the chests that wait, and a ring that climbs towards the next.</summary>
public sealed class RoadRunnerEventButton : LiveOpsMenuButton<RoadRunnerEventController>
{
    [Authored] RoadRunnerEventProgressAnimator m_progressAnimator = null!;

    int m_waitingChests;

    protected override ScreenSlot Opens => Hub.RoadRunnerUI;

    protected override bool HasResult => Feature.HasPresentableEndRewards && !Feature.ResultsClaimPending;

    /// <summary>A chest is counted only when the ring has reached it.</summary>
    protected override int BadgeCount => m_progressAnimator.IsPlaying || Feature.Unseen.CollectFrom != null
        ? m_waitingChests
        : m_waitingChests = Feature.ClaimableSteps.Count;

    /// <summary>Completes when the last flame has landed. The climb begins with the first, and goes on by itself.</summary>
    public override async Promise PlayLevelWinCollectAsync()
    {
        Refresh();
        if (Feature.Unseen.CollectFrom is not { } from) return;
        Feature.Unseen.CollectFrom = null;
        int count = Feature.LastWinPoints;
        bool isIntroDue = Feature.AutoShowStartPopup && Feature.NeedsStartIntro;
        if (count < 1 || isIntroDue || !m_progressAnimator.IsActiveAndEnabled || !MenuIconSlider.IsCollectTargetShown(Owner))
            return;

        m_progressAnimator.PlayAsync(from, Burst.TimeUntilFirstHit, Burst.TimeBetweenFirstAndLastHit(count)).Forget();
        await LevelWinCollectSequence.WatchAsync(Burst.PlayAsync(count));
    }

    protected override void OnTapped()
    {
        if (Feature.HasPresentableEndRewards) Feature.RequestEndResults();
        else base.OnTapped();
    }
}
