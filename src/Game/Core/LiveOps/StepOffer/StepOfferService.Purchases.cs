/*
 * Handles the delivery of a bought step. OnStepPurchaseGranted looks for the product in the
 * current ladder and tries ClaimIAPStep, which pays through GrantStepRewards and moves the
 * progress on. If the step can't be claimed or isn't found, PayBesideLadder pays its rewards and
 * leaves the progress alone. Grant ids tie the paths together: a delivery that repeats one already
 * paid is recognised by its id.
 */
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using DorvoBrumo.IAP;

namespace Core.LiveOps.StepOffer;

/// <summary>
/// Bought steps. One that is no longer the current step when the store delivers it is paid without advancing the ladder.
/// </summary>
public sealed partial class StepOfferService
{
    /// <returns>Whether the purchase has claimed a step, now or before.</returns>
    /// <exception cref="InvalidOperationException">
    /// No ladder sells it. It then counts as not delivered, and is tried again.
    /// </exception>
    public bool OnStepPurchaseGranted(string? productId, PurchaseDelivery? delivery)
    {
        // Comes before the lookup, so that the product is sought in the state that Tick leaves
        // behind.
        Tick();
        delivery ??= SimulatedDelivery(productId);
        int index = FindStepIndexByProductId(productId);
        if (index >= 0 && ClaimIAPStep(index, delivery)) return true;
        // Reported just for a missing step, because ClaimIAPStep has reported its own refusals
        // already.
        if (index < 0) ReportRefused(delivery, productId, "no_matching_step");
        PayBesideLadder(productId, delivery);
        return false;
    }

    /// <summary>
    /// False means that nothing was claimed and the refusal was reported; the caller must then
    /// settle the purchase in another way.
    /// </summary>
    public bool ClaimIAPStep(int index, PurchaseDelivery? delivery)
    {
        delivery ??= SimulatedDelivery(GetStepProductId(index));
        string productId = delivery.ProductId ?? GetStepProductId(index);
        // Must come before the validation. A repeated delivery for a claimed step would be refused
        // there as out of order, and the caller would go on to pay it beside the ladder.
        if (delivery.GrantId != null && IsStepClaimed(index) && GetStepGrantId(index) == delivery.GrantId)
        {
            Log.Message($"{LogTag} step {index} was already granted for '{productId}' (grant {delivery.GrantId}); nothing to do.");
            return true;
        }

        if (!ValidateClaimable(index, StepOfferRewardKind.IAP, out string? refusal))
        {
            ReportRefused(delivery, productId, refusal);
            return false;
        }

        // The delivery's own grant id comes first, then the id stored for the step, then a new
        // one. GrantStepRewards compares it with the step's id to tell a repeat of this claim from
        // one of another offer.
        var transaction = ShopProductRegistrar.TransactionFor(productId, delivery)
            .WithGrant(delivery.GrantId ?? GrantIdForClaim(index));
        if (string.IsNullOrEmpty(delivery.OfferType)) transaction.WithOffer(FeatureKey, EventId);
        GrantStepRewards(index, transaction, (items, grantId) =>
        {
            // A restored purchase still pays and advances the ladder, but is not counted as a new
            // sale or claim.
            if (delivery.IsRestore) return;
            OfferAnalytics.SendPurchased(AnalyticsContext, delivery, index, items, LifecycleCustom());
            OfferAnalytics.SendStepClaimed(AnalyticsContext, index, StepTypeOf(index), items, isAutoClaim: false, grantId,
                LifecycleCustom());
        });
        // Also reached when GrantStepRewards left early because the purchase had been paid under
        // another grant id, so the caller doesn't pay it again.
        return true;
    }

    PurchaseDelivery SimulatedDelivery(string? productId) => PurchaseDelivery.Simulated(productId, FeatureKey, EventId, OfferId);

    void PayBesideLadder(string? productId, PurchaseDelivery delivery)
    {
        // Nothing is granted for a delivery that lists rewards, or for one whose purchase guid is
        // the last that a claim recorded.
        if (delivery.ListsRewards || (delivery.PurchaseGuid != null && delivery.PurchaseGuid == State.PurchaseGuid)) return;
        // Reversed so that the newest revision is searched first. The search runs from the current
        // steps through the settings and the authored ladders to the built-in one, and the first
        // seller sets the rewards.
        var authored = m_stepLadders.SelectMany(static ladder => ladder.Steps).Select(StepOfferStepSnapshot.From).Reverse();
        var step = Steps.Concat(StepOfferConfig.Settings.Steps).Concat(authored).Concat(StepOfferSettings.DefaultClassicLadder())
            .FirstOrDefault(each => each.Sells(productId))
            ?? throw new InvalidOperationException(
                $"{LogTag} purchase of '{productId}' has no matching IAP step — nothing granted. "
                + "Check the step's ProductId against the manifest entry.");
        // Falls back to the transaction id and not to a new id, under which a repeated delivery
        // could not be recognised as a duplicate.
        EconomyService.Instance.Grant(Reward.ToRewards(step.Rewards),
            ShopProductRegistrar.TransactionFor(productId, delivery).WithGrant(delivery.GrantId ?? delivery.TransactionId));
    }

    void ReportRefused(PurchaseDelivery delivery, string? productId, string? reason)
    {
        if (!delivery.IsRestore)
        {
            OfferAnalytics.SendPurchaseFailed(AnalyticsContext, delivery.PurchaseGuid, productId, "validation", reason,
                LifecycleCustom());
        }
    }
}
