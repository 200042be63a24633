namespace Core.LiveOps.ProgressOffer;

/// <summary>Reminds players who have never paid of the offer, once a day.</summary>
public sealed class DailyReshowSequence : ProgressOfferForceOpen
{
    protected override bool IsDue() => PassesGates() && Feature.NeedsDailyReshow;
}
