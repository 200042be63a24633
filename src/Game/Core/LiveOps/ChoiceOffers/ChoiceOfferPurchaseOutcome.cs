namespace Core.LiveOps.ChoiceOffers;

/// <summary>What the offer on record made of a delivered product.</summary>
public enum ChoiceOfferPurchaseOutcome
{
    Recorded = 0,
    AlreadyPurchased = 1,
    NoEvent = 2,
    UnknownProduct = 3,
}
