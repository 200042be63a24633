namespace Core.LiveOps.ProgressOffer;

/// <summary>Opens the offer once a session for the stages that wait to be claimed, or to tell a buyer that it is over.</summary>
public sealed class PendingClaimsSequence : AutoShowSequence<ProgressOfferService>
{
    static bool s_hasShownInSession;

    protected override FeatureScreen Screen => Hub.ProgressOfferUI;

    public static void ResetSessionFlag() => s_hasShownInSession = false;

    public override void CollectAllSequenceRewards() => Feature.ClaimPendingEndRewards();

    protected override bool IsDue() =>
        !s_hasShownInSession && Feature.IsUnlocked && (Feature.HasPendingClaims || Feature.HasUnseenEnd)
        && !Hub.ProgressOfferResults.IsShown;

    protected override void OnOpened() => s_hasShownInSession = true;
}
