namespace Core.LiveOps.StepOffer;

/// <summary>How a step is claimed.</summary>
public enum StepOfferRewardKind
{
    Free = 0,
    IAP = 1,
    Ad = 2,
}
