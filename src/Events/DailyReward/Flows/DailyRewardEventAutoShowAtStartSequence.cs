namespace Core.LiveOps.DailyReward;

/// <summary>Lays out the cards of a new day. What is left of an earlier one is cleared first.</summary>
public sealed class DailyRewardEventAutoShowAtStartSequence : AutoShowSequence<DailyRewardEventService>
{
    protected override FeatureScreen Screen => Hub.DailyRewardEventUI;

    protected override void ClearFinishedRound()
    {
        if (!Screen.IsShown && Feature.IsUnlocked && !Feature.HasPendingRevealRewards && Feature.HasUnseenResults)
            Feature.AcknowledgeResults();
    }

    protected override bool IsDue() => Feature.IsUnlocked && !Feature.HasPendingRevealRewards && Feature.NeedsStartIntro;
}
