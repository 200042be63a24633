/*
 * Starts a purchase and keeps a second one from beginning before the first has an outcome. The
 * public methods lead to StartPurchase, which makes its checks, fills m_pending, saves an
 * in-flight entry, informs analytics and listeners, and leaves the store call to
 * InitiatePurchaseAfterDelay. The outcome comes back through the store's callbacks, where Finish,
 * LeaveUndeliverablePending or HandlePurchaseFailed clears m_pending and answers the caller. A
 * storefront purchase first gets a link from the Shop; later steps find it by product id through
 * LinkOf.
 */
using Core.Economy;
using DorvoBrumo.Backend;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.IAP;

/// <summary>Starts purchases, one at a time.</summary>
public sealed partial class IAPService
{
    /// <summary>
    /// The slot in m_pending is already taken during this wait, so another Buy is rejected even
    /// though the store hasn't been called.
    /// </summary>
    public const float StoreCallDelaySeconds = 1.5f;

    /// <summary>The time that the store gets to finish an earlier purchase of the same product.</summary>
    const float ConsumeSeconds = 2;

    /// <summary>
    /// Waiting steps compare this by reference and not by product id, because a later purchase of
    /// the same product would have the same id.
    /// </summary>
    PendingPurchase? m_pending;

    /// <summary>True while a purchase's result is being raised to the listeners.</summary>
    bool m_deliveringPurchaseResult;

    /// <summary>
    /// The flag matters for a recovered purchase, where m_pending is null while listeners run. The
    /// caller's callback is answered after both are reset, so it may start the next purchase.
    /// </summary>
    public bool IsPurchaseInFlight => m_pending != null || m_deliveringPurchaseResult;

    string InFlightRejection => $"another purchase is in flight ('{m_pending?.ProductId}')";

    /// <returns>True if the purchase has begun. Else the callback has been answered with false.</returns>
    public bool Buy(string? productId, Action<bool>? onComplete) => Buy(productId, null, onComplete);

    /// <inheritdoc cref="Buy(string, Action{bool})"/>
    public bool Buy(string? productId, PurchaseContext? context, Action<bool>? onComplete) =>
        StartPurchase(productId, onComplete, fromShop: false, context);

    /// <summary>Buys the current step of an offer of the server's storefront.</summary>
    /// <inheritdoc cref="Buy(string, Action{bool})"/>
    public bool BuyShopOffer(ShopOfferDto? offer, Action<bool>? onComplete, string? storefrontKey, string? shopVersion) =>
        BuyShopOffer(offer, null, onComplete, storefrontKey, shopVersion);

    /// <inheritdoc cref="BuyShopOffer(ShopOfferDto, Action{bool}, string, string)"/>
    public bool BuyShopOffer(
        ShopOfferDto? offer, PurchaseContext? context, Action<bool>? onComplete, string? storefrontKey, string? shopVersion)
    {
        string call = $"BuyShopOffer '{offer?.OfferId}'";
        if (Shop is not { } shop) return Reject(call, "no shop", onComplete);
        if (offer == null) return Reject(call, "no offer", onComplete);
        // StartPurchase checks this too, but after BeginPurchase. Without the check here, a second
        // tap on the same SKU would end in CancelPurchase and remove the link of the purchase
        // under way.
        if (IsPurchaseInFlight) return Reject(call, InFlightRejection, onComplete);
        // The step index is clamped: with 3 steps and 5 purchases it is 2, the last step. An offer
        // without steps passes -1.
        if (shop.BeginPurchase(offer, offer.CurrentStepIndex(), storefrontKey, shopVersion)?.Sku is not { } sku)
            return Reject(call, "no purchasable step/SKU", onComplete);
        if (StartPurchase(sku, onComplete, fromShop: true, context)) return true;
        // StartPurchase has already answered the callback with false, so just the link from
        // BeginPurchase has to be undone.
        shop.CancelPurchase(sku);
        return false;
    }

    static bool Reject(string call, string reason, Action<bool>? onComplete)
    {
        Log.Warning($"[IAP] {call} rejected: {reason}.");
        onComplete?.Invoke(false);
        return false;
    }

    static BackendShop.Pending? LinkOf(string productId) =>
        Shop != null && Shop.TryPeekPending(productId, out var link) ? link : null;

    /// <summary>
    /// A price of 499 cents is written as 4.99, and a purchase limit below 1 counts as unlimited.
    /// </summary>
    static string DescribeLink(BackendShop.Pending link) =>
        $"offer='{link.OfferId}' storefront='{link.StorefrontKey}' step={link.Step} reset='{link.ResetKey}' "
        + $"shopVersion={link.ShopVersion} tags=[{string.Join(',', link.Tags ?? [])}] usd={link.PriceUsdCents / 100f:0.00} "
        + $"purchases={link.PurchasesBefore}/{(link.MaxPurchases < 1 ? "∞" : link.MaxPurchases)} "
        + $"rewards=[{DescribeRewards(ToIapRewards(link.Rewards))}]";

    /// <summary>
    /// Each rejection comes before m_pending or the in-flight entry is written, so a refused call
    /// leaves neither behind.
    /// </summary>
    bool StartPurchase(string? productId, Action<bool>? onComplete, bool fromShop, PurchaseContext? context)
    {
        string call = $"Buy '{productId}'";
        if (!IsInitialized)
        {
            Reject(call, "store not initialized", onComplete);
            // The refused purchase isn't resumed once the store connects; the player's attempt
            // merely serves as a trigger to connect again.
            TryInitialize("purchase attempt");
            return false;
        }

        if (Find(productId) is not { } product) return Reject(call, "unknown product", onComplete);
        if (!product.IsAvailable) return Reject(call, "product not available to purchase", onComplete);
        if (IsPurchaseInFlight) return Reject(call, InFlightRejection, onComplete);

        // A link that an earlier try left behind must not claim a purchase from outside the storefront.
        if (!fromShop) Shop?.CancelPurchase(product.Id);
        string guid = string.IsNullOrEmpty(context?.PurchaseGuid) ? NewId() : context.PurchaseGuid;
        var purchase = m_pending = new PendingPurchase(product.Id, guid, context, onComplete);
        Shop?.AttachPurchaseGuid(product.Id, guid);
        // Must precede the store call: delivery and failure handling fall back on this entry when
        // m_pending doesn't match the product.
        RememberInFlight(product.Id, guid, context);

        var link = LinkOf(product.Id);
        string details = link != null ? DescribeLink(link) : "(compiled product, no storefront link)";
        Log.Message($"[IAP] Purchase started: product='{product.Id}' guid={guid} {details}");
        TalvenAnalytics.SendEvent(new IAPInitiateAnalyticsEvent(FactsOf(product.Id, guid, context)));
        Listeners.Notify(PurchaseStarted, product.Id);
        // Not awaited, so Buy returns true before the store is called; the outcome arrives through
        // the callback.
        InitiatePurchaseAfterDelay(product, purchase).Forget();
        return true;
    }

    async Promise InitiatePurchaseAfterDelay(StoreProduct product, PendingPurchase purchase)
    {
        await WaitRealSeconds(StoreCallDelaySeconds);
        // The store refuses a product whose last purchase it still holds, so that one is finished
        // first. The new purchase goes ahead after the wait whether or not this worked.
        if (m_pending == purchase && m_unconsumed.ContainsKey(product.Id))
        {
            TryConsume(product);
            await WaitRealSeconds(ConsumeSeconds);
        }

        if (m_pending == purchase)
        {
            // If the store call throws, the failure is reported here, unless a callback has
            // already cleared m_pending and so dealt with it.
            if (TryInitiatePurchase(product)) await GiveUpIfUnanswered(product, purchase);
            else if (m_pending == purchase) HandlePurchaseFailed(product, UnknownReason);

            // A restore drops the purchase while the store's dialog is open.
            purchase.Answer(false);
            return;
        }

        Log.Warning(
            $"[IAP] Purchase of '{product.Id}' never reached the store: the attempt was dropped during the pre-store delay.");
        // Skipped if another purchase has taken the slot: HandlePurchaseFailed matches by product
        // id and could fail a newer purchase of the same product.
        if (m_pending == null) HandlePurchaseFailed(product, DroppedReason);
        purchase.Answer(false);
    }

    /// <summary>
    /// True means that the request was handed over without an exception, not that anything was
    /// bought.
    /// </summary>
    bool TryInitiatePurchase(StoreProduct product)
    {
        try
        {
            m_controller!.InitiatePurchase(product);
            return true;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return false;
        }
    }

    /// <summary>
    /// Reads the link at the time of the call, so it has to run before the purchase is forgotten.
    /// </summary>
    IapPurchaseFacts FactsOf(string productId, string? guid, PurchaseContext? context)
    {
        var link = LinkOf(productId);
        return new IapPurchaseFacts(productId, Find(productId)?.Metadata?.Title, guid, link, RewardsFor(productId, link))
        {
            CampaignSegment = BackendShop.CampaignSegment,
            OfferType = context?.OfferType,
            OfferInstanceId = context?.OfferInstanceId,
        };
    }

    /// <summary>The purchase that was started in this run and has no outcome yet.</summary>
    sealed class PendingPurchase(string productId, string guid, PurchaseContext? context, Action<bool>? callback)
    {
        /// <summary>
        /// Answer swaps this for null. InitiatePurchaseAfterDelay can therefore answer false at its
        /// end even after Finish has answered true: the caller has seen true, and the second answer
        /// does nothing.
        /// </summary>
        Action<bool>? m_callback = callback;

        public string ProductId => productId;

        public string Guid => guid;

        public PurchaseContext? Context => context;

        /// <summary>Only the first answer reaches the caller.</summary>
        public void Answer(bool success) => Interlocked.Exchange(ref m_callback, null)?.Invoke(success);
    }
}
