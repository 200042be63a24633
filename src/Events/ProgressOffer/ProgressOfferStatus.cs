namespace Core.LiveOps.ProgressOffer;

/// <summary>How an offer stands, from its sale to its end. Its screen says the same.</summary>
public enum ProgressOfferStatus
{
    OnSale,

    /// <summary>No more can be won: it sells the stages that were reached.</summary>
    OnSaleComplete,

    Running,

    /// <summary>Bought, and no more can be won, as its time is up or its whole track is reached.</summary>
    Complete,

    /// <summary>Bought and over before it was worth its price, so the next offer goes on with it.</summary>
    GoesOn,
}
