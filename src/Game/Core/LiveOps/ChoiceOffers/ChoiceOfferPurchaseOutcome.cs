namespace Core.LiveOps.ChoiceOffers;

/// <summary>What the saved offer did with a delivered product.</summary>
public enum ChoiceOfferPurchaseOutcome
{
    Recorded = 0,
    AlreadyPurchased = 1,
    NoEvent = 2,
    UnknownProduct = 3,
}
