namespace Core.LiveOps.DailyReward;

/// <summary>Lays out the cards of a new day. What is left of an earlier one is cleared first.</summary>
public sealed class DailyRewardEventAutoShowAtStartSequence : AutoShowSequence<DailyRewardEventService>
{
    protected override FeatureScreen Screen => Hub.DailyRewardEventUI;

    protected override bool IsDue()
    {
        if (!Feature.IsUnlocked || Feature.HasPendingRevealRewards) return false;
        if (Feature.HasUnseenResults) Feature.AcknowledgeResults();
        return Feature.NeedsStartIntro;
    }
}
