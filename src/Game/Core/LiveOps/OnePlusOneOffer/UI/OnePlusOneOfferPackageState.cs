namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>What the player can do with a pack.</summary>
public enum OnePlusOneOfferPackageState
{
    Locked,
    Available,
    Claimed,
}
