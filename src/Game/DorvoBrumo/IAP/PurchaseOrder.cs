using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.IAP;

/// <summary>A transaction that the store reports: which purchase it belongs to, and what has to be granted for it.</summary>
/// <param name="started">The purchase of this product that was started in this run and has no outcome yet.</param>
sealed class PurchaseOrder(StoreProduct product, bool wasDelivered, StartedPurchase? started)
{
    public StoreProduct Product => product;

    public string ProductId => product.Id;

    public string? TransactionId { get; } = product.TransactionId;

    public bool WasDelivered => wasDelivered;

    /// <summary>The purchase counts as bought on this device.</summary>
    public bool IsAttributed => PurchaseGuid != null;

    /// <summary>Its buyer isn't playing.</summary>
    public bool IsOfOtherAccount { get; private set; }

    /// <summary>Set if it was started in this run.</summary>
    public StartedPurchase? Started { get; private set; }

    public string? PurchaseGuid { get; set; }

    public PurchaseContext? Context { get; private set; }

    /// <summary>By the purchase's own record, or else what its seller would sell now. Null if nobody knows.</summary>
    public PurchaseGoods? Goods { get; set; }

    /// <summary>By the purchase's own record; 0 if there is none.</summary>
    public float PriceUsd { get; private set; }

    public BackendShop.Pending? Link { get; private set; }

    /// <summary>Why it had been given up; null for a purchase that went straight through.</summary>
    public string? RecoveredAfter { get; private set; }

    /// <summary>The server's record; null if this device makes none.</summary>
    public IAPRecord? Record { get; set; }

    /// <summary>Null if nothing had to be granted.</summary>
    public PurchaseDelivery? Delivery { get; set; }

    static BackendShop? Shop => BackendService.Instance.Shop;

    /// <summary>Finds the purchase on this device that the transaction pays for.</summary>
    /// <param name="earlierGuid">Of the purchase that an earlier delivery of the transaction has belonged to.</param>
    /// <param name="isOlder">The transaction is known to be older than the purchase under way.</param>
    public void Attribute(string? earlierGuid, bool isOlder)
    {
        var attempt = InFlightPurchases.Find(earlierGuid);

        // What comes before the store was asked can only answer an earlier purchase.
        if (attempt == null && started is { IsAtStore: true } && !isOlder) Started = started;
        attempt ??= Started != null ? InFlightPurchases.Find(Started.Guid) : InFlightPurchases.FindOldest(ProductId, started?.Guid);
        (PurchaseGuid, Context) = (attempt?.Guid ?? Started?.Guid, attempt?.Context ?? Started?.Context);
        if (!IsAttributed) return;
        IsOfOtherAccount = attempt is { IsOfOtherAccount: true };
        PriceUsd = attempt?.PriceUsd ?? 0;
        if (attempt is { FailedAtUnix: > 0 }) RecoveredAfter = attempt.FailReason;
        if (InFlightPurchases.LinkOf(ProductId) is { } link && (link.PurchaseGuid ?? PurchaseGuid) == PurchaseGuid) Link = link;
    }

    /// <summary>Looks up the storefront offer if the product has no handler of its own, or the purchase is unknown.</summary>
    public bool FindGrantPath(bool hasRewardHandler)
    {
        if (!IsAttributed && product.Type == ProductType.Consumable) return Recover(hasRewardHandler);
        if (Link != null || hasRewardHandler) return true;

        // A link that the product has now belongs to a later purchase.
        bool knowsGoods = Context?.Goods != null;
        if (!IsAttributed || Shop == null || (knowsGoods && InFlightPurchases.LinkOf(ProductId) != null)
            || !Shop.TryLinkRecoveredPurchase(ProductId, out var link))
            return knowsGoods;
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

    bool Recover(bool hasRewardHandler)
    {
        string id = ProductId, which = InFlightPurchases.LinkOf(id) != null ? "existing" : "current";
        if (Shop != null && Shop.TryLinkRecoveredPurchase(id, out var link))
        {
            // The server keeps one record for each purchase id, so this purchase must not take that of the one under way.
            if (string.IsNullOrEmpty(link.PurchaseGuid)) Shop.AttachPurchaseGuid(id, NewGuid());
            (Link, PurchaseGuid) = (link, started != null ? NewGuid() : link.PurchaseGuid);
            Log.Message($"[IAP] Linked unattributed consumable delivery '{id}' to {which} storefront offer '{link.OfferId}'.");
        }
        else if (hasRewardHandler)
        {
            PurchaseGuid = NewGuid();
            Log.Warning(
                $"[IAP] Treating unattributed consumable delivery '{id}' as recovered through its compiled reward handler.");
        }

        RecoveredAfter = "unattributed";
        return IsAttributed;

        static string NewGuid() => Guid.NewGuid().ToString("N");
    }
}

/// <summary>A purchase that was started in this run and has no outcome yet.</summary>
sealed class StartedPurchase(string productId, string guid, PurchaseContext context, Action<bool>? callback)
{
    Action<bool>? m_callback = callback;

    public string ProductId => productId;

    public string Guid => guid;

    public PurchaseContext Context => context;

    public bool IsAtStore { get; set; }

    /// <summary>Only the first answer reaches the caller.</summary>
    public void Answer(bool success) => Interlocked.Exchange(ref m_callback, null)?.Invoke(success);
}
