using DorvoBrumo.IAP;

namespace Core.Analytics.Offers;

/// <summary>Sends the lifecycle analytics that all offers share. Never throws.</summary>
public static class OfferAnalytics
{
    public static void SendStarted(OfferContext ctx, OfferCustomParams? custom = null) =>
        Send(new OfferStartedAnalyticsEvent(ctx, custom));

    public static void SendTriggerReceived(OfferContext ctx, string? trigger, OfferCustomParams? custom = null) =>
        Send(new OfferTriggerReceivedAnalyticsEvent(ctx, trigger, custom));

    public static string? SendShown(
        OfferContext ctx, string? placement, string? trigger, int? slotIndex,
        int optionsCount, OfferCustomParams? custom = null) =>
        Send(new OfferShownAnalyticsEvent(ctx, placement, trigger, slotIndex, optionsCount, custom));

    public static void SendButtonClicked(
        OfferContext ctx, string? placement, string? button, string? adAttemptId, int? slotIndex, int optionsCount,
        OfferCustomParams? custom = null) =>
        Send(new OfferButtonClickedAnalyticsEvent(ctx, placement, button, adAttemptId, slotIndex, optionsCount, custom));

    /// <param name="ctx">The offer.</param>
    /// <param name="viewType">"main" for its own screen, "results" for what it shows afterwards.</param>
    /// <param name="custom">What only this offer reports.</param>
    public static void SendViewOpen(OfferContext ctx, string? viewType, OfferCustomParams? custom = null) =>
        Send(new OfferViewOpenAnalyticsEvent(ctx, viewType, custom));

    /// <inheritdoc cref="SendViewOpen"/>
    public static void SendViewClose(OfferContext ctx, string? viewType, OfferCustomParams? custom = null) =>
        Send(new OfferViewCloseAnalyticsEvent(ctx, viewType, custom));

    public static void SendPurchaseClicked(
        OfferContext ctx, string? purchaseGuid, string? productId, int? stepNumber,
        OfferItems items, int? slotIndex, int optionsCount, OfferCustomParams? custom = null) =>
        Send(new OfferPurchaseClickedAnalyticsEvent(
            ctx, purchaseGuid, productId, stepNumber, items, slotIndex, optionsCount, custom));

    /// <param name="ctx">The offer.</param>
    /// <param name="purchaseGuid">The attempt.</param>
    /// <param name="productId">The product.</param>
    /// <param name="failureStage">"local": before asking the store; "store": by it; "validation": unfit for the offer.</param>
    /// <param name="reason">In a word.</param>
    /// <param name="custom">What only this offer reports.</param>
    public static void SendPurchaseFailed(
        OfferContext ctx, string? purchaseGuid, string? productId, string? failureStage, string? reason,
        OfferCustomParams? custom = null) =>
        Send(new OfferPurchaseFailedAnalyticsEvent(ctx, purchaseGuid, productId, failureStage, reason, custom));

    /// <summary>Only new purchases are reported, not restored ones.</summary>
    public static void SendPurchased(
        OfferContext ctx, PurchaseDelivery? delivery, int? stepNumber, OfferItems items, OfferCustomParams? custom = null)
    {
        if (delivery == null) return;
        if (delivery.IsRestore)
        {
            Log.Message(
                $"[OfferAnalytics] '{ctx.Type}' delivery of '{delivery.ProductId}' is a {delivery.Origin}; no offer_purchased.");
            return;
        }

        if (delivery.IsSimulated) custom = (custom ?? new OfferCustomParams()).Add("simulated", true);
        Send(new OfferPurchasedAnalyticsEvent(ctx, delivery, stepNumber, items, custom));
    }

    public static void SendStepReached(
        OfferContext ctx, int stepNumber, string? stepType, long? target,
        OfferCustomParams? custom = null, string? adAttemptId = null) =>
        Send(new OfferStepReachedAnalyticsEvent(ctx, stepNumber, stepType, target, adAttemptId, custom));

    public static void SendStepClaimed(
        OfferContext ctx, int? stepNumber, string? stepType, OfferItems items, bool isAutoClaim, string? grantId,
        OfferCustomParams? custom = null, string? adAttemptId = null) =>
        Send(new OfferStepClaimedAnalyticsEvent(ctx, stepNumber, stepType, items, isAutoClaim, grantId, adAttemptId, custom));

    public static void SendExpired(OfferContext ctx, OfferCustomParams? custom = null) =>
        Send(new OfferExpiredAnalyticsEvent(ctx, custom));

    public static void SendSettled(OfferContext ctx, string? reason, int pendingRewardCount, OfferCustomParams? custom = null) =>
        Send(new OfferSettledAnalyticsEvent(ctx, reason, pendingRewardCount, custom));

    /// <returns>The event's id; null if it has none yet, because analytics is still starting.</returns>
    public static string? Send(AnalyticsEvent evt)
    {
        TalvenAnalytics.SendEvent(evt);
        return evt.event_id == TalvenAnalytics.NULL_STR ? null : evt.event_id;
    }
}
