namespace DorvoBrumo.IAP;

/// <summary>How origins are written in records and reports.</summary>
public static class PurchaseOriginExtensions
{
    public static string ToContractString(this PurchaseOrigin origin) => origin switch
    {
        PurchaseOrigin.Restore => "restore",
        PurchaseOrigin.Redelivery => "redelivery",
        _ => "fresh",
    };
}

/// <summary>Why the store delivers something.</summary>
public enum PurchaseOrigin
{
    Fresh = 0,

    /// <summary>Owned already, on a new install.</summary>
    Restore = 1,

    /// <summary>Delivered before, but the store or the server isn't sure of it.</summary>
    Redelivery = 2,
}
