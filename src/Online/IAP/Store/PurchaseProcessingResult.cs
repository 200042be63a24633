namespace DorvoBrumo.IAP;

/// <summary>What the store is to do with a purchase that it has reported.</summary>
public enum PurchaseProcessingResult
{
    /// <summary>Finish the transaction.</summary>
    Complete,

    /// <summary>Keep it, and report it again later.</summary>
    Pending,
}
