using Core.Economy;

namespace Core.LiveOps.RoadRunner;

/// <summary>Hands over the chests that were still closed when a run ended.</summary>
public sealed class RoadRunnerResultSequence : EndRewardSequence<RoadRunnerEventController>
{
    protected override ResultsSlot Results => Hub.RoadRunnerResults;
    protected override FeatureScreen Screen => Hub.RoadRunnerUI;

    protected override bool IsDue() => Feature.HasPresentableEndRewards;

    protected override IReadOnlyList<Reward> TakeRewards()
    {
        Feature.ResultsClaimPending = true;
        return Feature.BuildPendingEndRewards();
    }

    protected override void OnClaim() => Feature.ClaimPendingEndRewards();

    protected override void OnFinished()
    {
        Feature.ResultsClaimPending = false;
        Feature.Tick();
        InviteToNext<RoadRunnerStartSequence>();
    }
}
