using DorvoBrumo.IAP;

namespace Core.LiveOps.ProgressOffer;

/// <summary>What is remembered of purchases beyond the end of an offer.</summary>
public sealed class ProgressOfferPurchases
{
    /// <summary>The store may approve a purchase weeks after its offer has ended.</summary>
    const int RememberedDeliveries = 8, RememberedEnds = 8;

    /// <summary>The grant ids of the latest deliveries, so that a redelivery buys nothing.</summary>
    public List<string> GrantIds { get; set; } = [];

    /// <summary>Paid for when there was no offer to activate; each activates one that runs and isn't bought.</summary>
    public List<PurchaseDelivery> Kept { get; set; } = [];

    /// <summary>The levels won in the latest offers that ended without being bought.</summary>
    public List<EndedOffer> Ended { get; set; } = [];

    /// <returns>False for a repeated delivery.</returns>
    public bool Remember(string grantId)
    {
        if (GrantIds.Contains(grantId)) return false;
        GrantIds.Add(grantId);
        if (GrantIds.Count > RememberedDeliveries) GrantIds.RemoveAt(0);
        return true;
    }

    public void RememberEnd(string eventId, int progress)
    {
        Ended.Add(new EndedOffer(eventId, progress));
        if (Ended.Count > RememberedEnds) Ended.RemoveAt(0);
    }

    /// <returns>0 for an offer that isn't remembered.</returns>
    public int EndOf(string eventId) => Ended.Find(ended => ended.EventId == eventId)?.Progress ?? 0;

    public sealed record EndedOffer(string EventId, int Progress);
}
