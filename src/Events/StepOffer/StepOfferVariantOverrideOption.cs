namespace Core.LiveOps.StepOffer;

/// <summary>A tester's choice of the variant.</summary>
public enum StepOfferVariantOverrideOption
{
    Auto = 0,
    Classic = 1,
    DailyAd = 2,
}
