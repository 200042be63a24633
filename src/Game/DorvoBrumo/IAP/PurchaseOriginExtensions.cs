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
