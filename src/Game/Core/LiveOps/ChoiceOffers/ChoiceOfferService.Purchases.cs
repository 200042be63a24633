using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>Pays every purchase once, whether its offer is still on record or not. The catalogue's rows pay nothing.</summary>
public abstract partial class ChoiceOfferService<TSelf, TState>
{
    string? m_purchaseHoldProductId;

    public ChoiceOfferPurchaseOutcome LastPurchaseOutcome { get; private set; } = ChoiceOfferPurchaseOutcome.NoEvent;

    public string LastPurchaseProductId { get; private set; } = "";

    public bool Purchased => HasEvent && State.Purchased;

    public string PurchasedProductId => Purchased ? State.PurchasedProductId : "";

    public bool HasPendingReveal => HasEvent && State.RevealPending;

    /// <summary>
    /// A hold counts only while a store purchase is in progress, so one that is never released can't keep the offer for ever.
    /// </summary>
    public bool HasPurchaseHold => m_purchaseHoldProductId != null && IAPService.Instance.IsPurchaseInFlight;

    /// <summary>Keeps the offer on record past its end, until the store has answered.</summary>
    public void BeginPurchaseHold(string productId)
    {
        if (HasEvent && productId.Length > 0) m_purchaseHoldProductId = productId;
    }

    public void EndPurchaseHold()
    {
        m_purchaseHoldProductId = null;
        Tick();
    }

    /// <summary>What a delivery of the product would pay now.</summary>
    public List<ShopReward> RewardsFor(string productId) =>
        State.Goods.RewardsFor(productId) is { Count: > 0 } pinned ? pinned : ConfiguredRewardsFor(productId);

    public bool WasRecorded(string? productId) =>
        LastPurchaseOutcome == ChoiceOfferPurchaseOutcome.Recorded && LastPurchaseProductId == productId;

    /// <returns>Whether it was recorded on the offer.</returns>
    /// <inheritdoc cref="GrantUnmatchedReceipt" path="/exception"/>
    public bool OnPurchaseGranted(string productId, PurchaseDelivery? delivery)
    {
        if (FindManifestEntry(productId) == null)
        {
            Warn($"purchase of '{productId}' is not an {Kind.Flag} SKU — not recorded.");
            return false;
        }

        string? receipt = ReceiptIdOf(delivery);
        if (m_purchaseHoldProductId == productId) m_purchaseHoldProductId = null;
        if (State.RecentGrants.HasReceipt(receipt))
        {
            if (PurchasedProductId != productId) WarnPaidRecently(productId);
            return false;
        }

        var outcome = State.RecordPurchase(NowMs, productId, CooldownMs);
        (LastPurchaseOutcome, LastPurchaseProductId) = (outcome, productId);
        if (outcome == ChoiceOfferPurchaseOutcome.Recorded)
        {
            GrantRecordedPurchase(productId, delivery);
            return true;
        }

        if (receipt == null && PurchasedProductId == productId) return false;
        if (delivery is { IsRestore: false }) SendPurchaseRefused(productId, delivery, outcome);
        GrantUnmatchedReceipt(productId, delivery);
        return false;
    }

    public List<Reward> GetPendingRevealRewards() => HasPendingReveal ? Reward.Aggregate(State.GrantedRewards) : [];

    public void ConsumeReveal()
    {
        if (!State.RevealPending) return;
        State.RevealPending = false;
        SaveTickAndNotify();
    }

    /// <summary>By the settings, for a product that the offer on record doesn't sell.</summary>
    protected virtual List<ShopReward> ConfiguredRewardsFor(string productId) => NextGoods.RewardsFor(productId);

    /// <summary>Null if nothing distinguishes this payment from another one for the same product.</summary>
    static string? ReceiptIdOf(PurchaseDelivery? delivery) =>
        delivery is { TransactionId.Length: > 0 } ? delivery.TransactionId
        : delivery is { IsSimulated: true } ? delivery.GrantId : null;

    void GrantRecordedPurchase(string productId, PurchaseDelivery? delivery)
    {
        using (GlobalSave.BeginStep())
        {
            // Timed rewards start when the reveal has shown them.
            using (TimedRewards.DeferActivation()) State.PurchaseGrantId = GrantRewards(State.GrantedRewards, productId, delivery);
            (State.PurchaseGuid, State.SettledEventSent) = (delivery?.PurchaseGuid, true);
            Save();
        }

        SendPurchased(productId, delivery);
        TickAndNotify();
    }

    /// <summary>No reveal follows, so timed rewards start at once.</summary>
    /// <exception cref="InvalidOperationException">
    /// No package sells it. It then counts as not delivered, and is tried again.
    /// </exception>
    void GrantUnmatchedReceipt(string productId, PurchaseDelivery? delivery)
    {
        if (ReceiptIdOf(delivery) == null && State.RecentGrants.WasRecentlyGranted(productId, NowMs))
        {
            WarnPaidRecently(productId);
            return;
        }

        if (RewardsFor(productId) is not { Count: > 0 } rewards)
        {
            if (delivery is { ListsRewards: true }) return;
            throw new InvalidOperationException(
                $"{Kind.LogTag} purchase of '{productId}' has no offer on record and no package sells it — nothing granted.");
        }

        string source = State.Goods.RewardsFor(productId).Count > 0
            ? "the running offer's pinned package" : "the effective config's package";
        Warn($"purchase of '{productId}' could not be matched to the running offer — granting {source} directly.");
        using var step = GlobalSave.BeginStep();
        GrantRewards(rewards, productId, delivery);
        Save();
    }

    /// <returns>The grant id that they were paid under.</returns>
    string? GrantRewards(List<ShopReward> rewards, string productId, PurchaseDelivery? delivery)
    {
        var transaction = ShopProductRegistrar.TransactionFor(productId, delivery);
        EconomyService.Instance.Grant(Reward.ToRewards(rewards), transaction);
        State.RecentGrants.Remember(productId, NowMs, receiptId: ReceiptIdOf(delivery));
        return transaction.GrantId;
    }

    void WarnPaidRecently(string productId) => Warn(
        $"purchase of '{productId}' was already paid out recently — "
        + "treating it as a re-delivered confirmation and granting nothing.");
}
