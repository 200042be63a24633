using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>A transaction that the store reports: which purchase it belongs to, and what has to be granted for it.</summary>
/// <param name="attempt">The purchase on this device that it pays for.</param>
/// <param name="started">The same, if it was started in this run and has no outcome yet.</param>
sealed class PurchaseOrder(
    StoreProduct product, bool wasDelivered, InFlightPurchase? attempt = null, StartedPurchase? started = null)
{
    public StoreProduct Product => product;

    public string ProductId => product.Id;

    public string? TransactionId => product.TransactionId;

    public bool WasDelivered => wasDelivered;

    /// <summary>The purchase counts as bought on this device.</summary>
    public bool IsAttributed => PurchaseGuid != null;

    /// <summary>Its buyer isn't playing.</summary>
    public bool IsOfOtherAccount =>
        attempt?.IsOfOtherAccount ?? (!wasDelivered && InFlightPurchase.IsAbsent(product.Buyer));

    public StartedPurchase? Started => started;

    public string? PurchaseGuid { get; set; } = attempt?.Guid;

    public InFlightPurchase? Attempt => attempt;

    /// <summary>By the purchase's own record, or else what its seller would sell now. Null if nobody knows.</summary>
    public PurchaseGoods? Goods { get; set; } = attempt?.Goods;

    /// <summary>By the purchase's own record; 0 if there is none.</summary>
    public float PriceUsd => attempt?.PriceUsd ?? 0;

    public BackendShop.Pending? Link { get; private set; } = attempt?.Link;

    /// <summary>Why it had been given up; null for a purchase that went straight through.</summary>
    public string? RecoveredAfter { get; private set; } = attempt is { FailedAtUnix: > 0 } ? attempt.FailReason : null;

    /// <summary>The server's record; null if this device makes none.</summary>
    public IAPRecord? Record { get; set; }

    /// <summary>Null if nothing had to be granted.</summary>
    public PurchaseDelivery? Delivery { get; set; }

    static BackendShop? Shop => BackendService.Instance.Shop;

    /// <summary>Looks up the storefront offer if nobody knows what was sold.</summary>
    public bool FindGrantPath(bool hasRewardHandler)
    {
        if (!IsAttributed && product.Type == ProductType.Consumable) return Recover(hasRewardHandler);
        if (Link != null || hasRewardHandler || Goods != null) return true;
        if (!IsAttributed || Shop == null || !Shop.TryLinkRecoveredPurchase(ProductId, out var link)) return false;
        Shop.AttachPurchaseGuid(ProductId, PurchaseGuid!);
        Link = link;
        Log.Message($"[IAP] Re-linked fresh purchase '{ProductId}' to current storefront offer '{link.OfferId}'.");
        return true;
    }

    public void SendAnalytics(PurchaseDelivery delivery)
    {
        var listing = product.Metadata;
        var facts = new IapPurchaseFacts(ProductId, listing?.Title, delivery.PurchaseGuid, Link, Record?.Rewards)
        {
            CampaignSegment = Record?.CampaignSegment ?? "",
            OfferType = delivery.OfferType,
            OfferInstanceId = delivery.OfferInstanceId,
            Origin = delivery.Origin,
        };
        TalvenAnalytics.SendEvent(
            new IAPPurchaseAnalyticsEvent(facts, listing, TransactionId, Record?.USDPrice ?? 0, RecoveredAfter));
    }

    /// <summary>For a purchase that this device doesn't know, or no longer.</summary>
    bool Recover(bool hasRewardHandler)
    {
        string id = ProductId;
        bool isLinked = InFlightPurchases.LinkOf(id) is { PurchaseGuid.Length: > 0 };
        string guid = product.PurchaseId ?? Guid.NewGuid().ToString("N");
        if (Shop != null && Shop.TryLinkRecoveredPurchase(id, out var link))
        {
            // The server keeps one record for each purchase id, so this purchase must not take that of the one under way.
            if (!isLinked) Shop.AttachPurchaseGuid(id, guid);
            (Link, PurchaseGuid) = (link, guid);
            Log.Message($"[IAP] Linked unattributed consumable delivery '{id}' to {(isLinked ? "existing" : "current")} "
                + $"storefront offer '{link.OfferId}'.");
        }
        else if (hasRewardHandler)
        {
            PurchaseGuid = guid;
            Log.Warning(
                $"[IAP] Treating unattributed consumable delivery '{id}' as recovered through its compiled reward handler.");
        }

        RecoveredAfter = "unattributed";
        return IsAttributed;
    }
}

/// <summary>A purchase that was started in this run and has no outcome yet.</summary>
sealed class StartedPurchase(InFlightPurchase record, Action<bool>? callback)
{
    Action<bool>? m_callback = callback;

    public InFlightPurchase Record => record;

    public string ProductId => record.ProductId;

    public string Guid => record.Guid;

    /// <summary>Only the first answer reaches the caller.</summary>
    public void Answer(bool success) => Interlocked.Exchange(ref m_callback, null)?.Invoke(success);
}
