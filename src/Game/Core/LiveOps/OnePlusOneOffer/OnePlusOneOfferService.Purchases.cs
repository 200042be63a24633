using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.IAP;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>
/// The shop grants the paid pack, and this service the free one: once for each purchase, whether its show is still there or not.
/// </summary>
public sealed partial class OnePlusOneOfferService
{
    const int FreeStep = 1;

    public string ProductId => State.HasEvent ? State.ProductId : m_packConfig.GetVariant(CurrentWindow.Variant)?.ProductId ?? "";

    public IReadOnlyList<ShopReward> PaidRewards => State.PaidRewards;

    public IReadOnlyList<ShopReward> FreeRewards => State.FreeRewards;

    public bool Purchased => State.Purchased;

    public bool FreeClaimed => State.FreeClaimed;

    public bool CanPurchase => HasActiveEvent && !Purchased;

    public bool CanClaimFree => Purchased && !FreeClaimed;

    public bool IsAwaitingFreeClaim => IsEnded && !State.Settled && CanClaimFree;

    public OnePlusOneOfferReveal PendingRevealFlags => State.PendingReveal;

    public bool HasPendingReveal => State.PendingReveal != OnePlusOneOfferReveal.None;

    public IEnumerable<ShopReward>? FindPinnedPaidPackage(string productId) =>
        State.SellsProduct(productId) && PaidRewards.Count > 0 ? PaidRewards : null;

    /// <returns>Whether it was recorded on the show.</returns>
    public bool OnPurchaseGranted(PurchaseDelivery delivery)
    {
        string? product = delivery.ProductId;
        if (FindManifestEntry(product) is not { } entry)
        {
            Log.Warning($"{LogTag} purchase of '{product}' is not an IsOnePlusOneOffer SKU — not recorded.");
            return false;
        }

        if (State.SellsProduct(product) && !Purchased)
        {
            RecordPurchase(delivery, entry);
            return true;
        }

        ReportUnmatched(delivery);
        if (!State.SellsProduct(product) || IsAnotherPayment(delivery)) GrantFreePackageForProduct(delivery);
        if (!State.HasEvent) CreditLateReceipt(product);
        return false;
    }

    /// <summary>The player's claim, before or after the show's end.</summary>
    public bool ClaimFree()
    {
        if (!CanClaimFree) return false;
        GrantFreePackage(byExpiry: false);
        ReportSettled("purchased", pendingRewardCount: 0, LifecycleCustom);
        RaiseChanged();
        return true;
    }

    /// <summary>Pays the free pack of a show that is over to a player who left without it.</summary>
    public bool SettleAwaitingFreeClaim()
    {
        if (!IsAwaitingFreeClaim) return false;
        GrantFreePackage(byExpiry: true);
        SettleExpired(pendingRewardCount: 1);
        return true;
    }

    public List<Reward> GetPendingRevealRewards(OnePlusOneOfferReveal flags) => Reward.Aggregate(
        (flags.HasFlag(OnePlusOneOfferReveal.Paid) ? PaidRewards : []).Concat(flags.HasFlag(OnePlusOneOfferReveal.Free)
            ? FreeRewards : []));

    public void ConsumeReveal(OnePlusOneOfferReveal flags)
    {
        if ((State.PendingReveal & flags) == 0) return;
        State.PendingReveal &= ~flags;
        SaveWithLedgerAndTick();
    }

    /// <summary>Derived from the purchase's grant id, so that a redelivery pays no second free pack.</summary>
    static string FreeGrantIdOf(string? purchaseGrantId) =>
        string.IsNullOrEmpty(purchaseGrantId) ? GrantIds.New() : purchaseGrantId + "_free";

    /// <summary>As when a deferred payment is approved after the player has bought again.</summary>
    bool IsAnotherPayment(PurchaseDelivery delivery) => delivery.GrantId != null && delivery.GrantId != State.PurchaseGrantId;

    void RecordPurchase(PurchaseDelivery delivery, ShopManifestEntry entry)
    {
        bool hadEnded = IsEnded;
        (State.Purchased, State.PurchaseGuid, State.PurchaseGrantId) = (true, delivery.PurchaseGuid, delivery.GrantId);
        State.PendingReveal |= OnePlusOneOfferReveal.Paid;
        if (PaidRewards.Count == 0) State.PaidRewards = BuildPaidPackage(entry);
        if (LedgerCountsShow) WindowState.Purchases++;
        if (hadEnded)
        {
            GrantFreePackage(byExpiry: true);
            ReportExpiredOnce(purchased: false);
        }

        OfferAnalytics.SendPurchased(AnalyticsContext, delivery, stepNumber: 0, OfferItems.FromShopRewards(PaidRewards),
            OfferCustomParams.Create().Add("after_expiry", hadEnded));
        if (hadEnded) ReportSettled("purchased", pendingRewardCount: 1, LifecycleCustom);
        else OfferAnalytics.SendStepReached(AnalyticsContext, FreeStep, "bonus", target: null);
        SaveWithLedgerAndTick();
    }

    void GrantFreePackage(bool byExpiry)
    {
        State.FreeGrantId ??= FreeGrantIdOf(State.PurchaseGrantId);
        using (GlobalSave.BeginStep())
        {
            // Timed rewards start when the reveal has shown them.
            using (TimedRewards.DeferActivation()) Pay(FreeRewards, EventId, State.PurchaseGuid, ProductId, State.FreeGrantId);
            (State.FreeClaimed, State.FreeClaimedByExpiry, State.Settled) = (true, byExpiry, true);
            State.PendingReveal |= OnePlusOneOfferReveal.Free;
            Save();
        }

        OfferAnalytics.SendStepClaimed(AnalyticsContext, FreeStep, "bonus", OfferItems.FromShopRewards(FreeRewards), byExpiry,
            State.FreeGrantId);
    }

    void GrantFreePackageForProduct(PurchaseDelivery delivery)
    {
        if (m_packConfig.FindReceiptVariant(delivery.ProductId) is { } variant)
            Pay(variant.FreeRewards, null, delivery.PurchaseGuid, delivery.ProductId,
                FreeGrantIdOf(delivery.GrantId ?? delivery.TransactionId));
        else Log.Warning($"{LogTag} no pack-config variant sells '{delivery.ProductId}' — no free package to grant.");
    }

    void Pay(IEnumerable<ShopReward> package, string? instanceId, string? purchaseGuid, string? productId, string grantId)
    {
        if (Reward.Aggregate(package) is not { Count: > 0 } rewards) return;
        EconomyService.Instance.Grant(rewards, EconomyTransaction.For(EconomySources.Offer(FeatureKey), PaymentMethod.Iap)
            .WithSourceId(FreeStep).WithOffer(FeatureKey, instanceId).WithPurchase(purchaseGuid, productId).WithGrant(grantId));
    }

    /// <summary>The show that was cleared counts as bought after all, so the window's next one may come.</summary>
    void CreditLateReceipt(string? productId)
    {
        if (WindowState.CyclesStarted < 1 || m_packConfig.GetVariant(WindowState.Variant)?.ProductId != productId) return;
        WindowState.Purchases++;
        WindowState.LastCycleBought = true;
        SaveWithLedgerAndTick();
    }
}
