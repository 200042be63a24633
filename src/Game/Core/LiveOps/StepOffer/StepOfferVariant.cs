namespace Core.LiveOps.StepOffer;

/// <summary>Which ladder a player gets.</summary>
public enum StepOfferVariant
{
    /// <summary>Weekly, with free and bought steps.</summary>
    Classic = 0,

    /// <summary>One for each local day, with a video for every step.</summary>
    DailyAd = 1,
}
