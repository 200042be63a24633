namespace Core.LiveOps.PushTheTempo;

/// <summary>Introduces a new board.</summary>
public sealed class PushTheTempoAutoShowAtStartSequence : OfferAutoShowSequence<PushTheTempoService>
{
    protected override FeatureScreen Screen => Hub.PushTheTempoUI;

    protected override bool IsDue() =>
        Feature.IsUnlocked && Feature.NeedsStartIntro && !Feature.HasBankedRewards && !Feature.HasPendingClaimReveal;
}
