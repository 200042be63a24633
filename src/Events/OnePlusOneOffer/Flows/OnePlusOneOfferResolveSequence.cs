using Core.Analytics;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>Opens a show that is over for the free pack that it still owes.</summary>
public sealed class OnePlusOneOfferResolveSequence : AutoShowSequence<OnePlusOneOfferService>, IMenuLoopUncounted
{
    protected override FeatureScreen Screen => Hub.OnePlusOneOfferUI;

    protected override OpenCause Cause => OpenCause.Manual;

    public override void CollectAllSequenceRewards() => Feature.SettleAwaitingFreeClaim();

    protected override bool IsDue() => Feature.IsUnlocked && !LiveOpsSessionPhase.IsInitial && Feature.IsAwaitingFreeClaim;
}
