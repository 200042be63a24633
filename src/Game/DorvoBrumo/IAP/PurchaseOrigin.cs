namespace DorvoBrumo.IAP;

/// <summary>Why the store delivers something.</summary>
public enum PurchaseOrigin
{
    Fresh = 0,

    /// <summary>Owned already, on a new install.</summary>
    Restore = 1,

    /// <summary>Delivered before, but the store or the server isn't sure of it.</summary>
    Redelivery = 2,
}
