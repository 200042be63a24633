namespace Core.LiveOps.StepOffer;

/// <summary>Where a step is, seen from the player's progress.</summary>
public enum StepOfferEntryState
{
    Locked = 0,
    Active = 1,
    Claimed = 2,
}
