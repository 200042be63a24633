using DorvoBrumo.IAP;

namespace Core.LiveOps.ProgressOffer;

/// <summary>What is remembered of purchases beyond the end of an offer.</summary>
public sealed class ProgressOfferPurchases
{
    const int RememberedDeliveries = 8;

    /// <summary>The grant ids of the latest deliveries, so that a redelivery buys nothing.</summary>
    public List<string> GrantIds { get; set; } = [];

    /// <summary>Paid for when there was no offer to activate; each activates one of the next.</summary>
    public List<PurchaseDelivery> Kept { get; set; } = [];

    /// <returns>False for a repeated delivery.</returns>
    public bool Remember(string grantId)
    {
        if (GrantIds.Contains(grantId)) return false;
        GrantIds.Add(grantId);
        if (GrantIds.Count > RememberedDeliveries) GrantIds.RemoveAt(0);
        return true;
    }
}
