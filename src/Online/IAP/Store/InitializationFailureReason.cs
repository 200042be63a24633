namespace DorvoBrumo.IAP;

/// <summary>Why the store can't be used.</summary>
public enum InitializationFailureReason
{
    PurchasingUnavailable,
    NoProductsAvailable,

    /// <summary>Trying again is useless.</summary>
    AppNotKnown,
}
