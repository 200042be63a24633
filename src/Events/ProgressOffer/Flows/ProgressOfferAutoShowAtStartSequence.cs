namespace Core.LiveOps.ProgressOffer;

/// <summary>Introduces a new offer.</summary>
public sealed class ProgressOfferAutoShowAtStartSequence : ProgressOfferForceOpen
{
    protected override bool IsDue() => PassesGates() && Feature.NeedsStartIntro;
}
