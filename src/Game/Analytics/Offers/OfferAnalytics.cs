/*
 * Turns the moments in an offer's life, from its start through display, clicks, purchases and
 * steps to its settlement, into analytics events. A static helper builds the matching event object
 * from the offer's context, the caller's values and an optional bag of extra parameters, and
 * passes it to Send, which hands it to TalvenAnalytics. The event classes give context and bag to
 * their shared base constructor first and then add their own parameters, replacing some null texts
 * with a fixed word. Nothing is remembered between calls, so neither the order of the events nor a
 * repeated one is checked here. Purchases alone are filtered, by how they were delivered, before
 * an event is built.
 */
using DorvoBrumo.IAP;

namespace Core.Analytics.Offers;

/// <summary>Sends the lifecycle analytics that all offers share. Never throws.</summary>
public static class OfferAnalytics
{
    public static void SendStarted(OfferContext ctx, OfferCustomParams? custom = null) =>
        Send(new OfferStartedAnalyticsEvent(ctx, custom));

    public static void SendTriggerReceived(OfferContext ctx, string? trigger, OfferCustomParams? custom = null) =>
        Send(new OfferTriggerReceivedAnalyticsEvent(ctx, trigger, custom));

    /// <summary>
    /// Unlike the other named helpers, this one passes on the id that Send returns, so a caller can
    /// refer to this showing later. It must cope with null, which Send gives while analytics has no
    /// id for the event.
    /// </summary>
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

    /// <summary>
    /// The caller supplies purchaseGuid here and again to SendPurchaseFailed, while SendPurchased
    /// takes it from the delivery. An attempt can be followed across the three events only if the
    /// same value reaches them all.
    /// </summary>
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
        // Without a delivery there is no product or transaction to report, so the call ends
        // silently, with no log line either.
        if (delivery == null) return;
        // Tested before the simulated mark, so a restore that is also simulated is logged and
        // sends nothing.
        if (delivery.IsRestore)
        {
            Log.Message(
                $"[OfferAnalytics] '{ctx.Type}' delivery of '{delivery.ProductId}' is a {delivery.Origin}; no offer_purchased.");
            return;
        }

        // A simulated purchase is still sent, marked among the custom parameters so that it can be
        // told from a real one. With custom null, a new bag is made that holds just
        // simulated=true; a real purchase without a bag keeps null.
        if (delivery.IsSimulated) custom = (custom ?? new OfferCustomParams()).Add("simulated", true);
        Send(new OfferPurchasedAnalyticsEvent(ctx, delivery, stepNumber, items, custom));
    }

    /// <summary>
    /// The step number is required here, whereas SendStepClaimed and the purchase helpers accept
    /// null for a purchase or claim that belongs to no numbered step.
    /// </summary>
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

    /// <summary>
    /// Separate from SendExpired: this one also carries why the offer was settled and how many
    /// rewards were still pending then. Neither helper triggers the other, so a caller that wants
    /// both events makes both calls.
    /// </summary>
    public static void SendSettled(OfferContext ctx, string? reason, int pendingRewardCount, OfferCustomParams? custom = null) =>
        Send(new OfferSettledAnalyticsEvent(ctx, reason, pendingRewardCount, custom));

    /// <returns>The event's id; null if it has none yet, because analytics is still starting.</returns>
    public static string? Send(AnalyticsEvent evt)
    {
        // The id is read from the same object after the hand-over. A missing id is the marker text
        // NULL_STR, not a C# null, so it is translated here; otherwise callers would take the
        // marker for a real id.
        TalvenAnalytics.SendEvent(evt);
        return evt.event_id == TalvenAnalytics.NULL_STR ? null : evt.event_id;
    }
}

public sealed class OfferButtonClickedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferButtonClickedAnalyticsEvent(
        OfferContext ctx, string? placement, string? button, string? adAttemptId, int? slotIndex, int optionsCount,
        OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // The fallback differs from that of the shown event, which uses "main_menu". If a caller
        // passes null to both, one offer is reported as shown in "main_menu" and clicked in
        // "shop", so pass the placement explicitly where the two are to be compared.
        AddParameter(new("placement", placement ?? "shop"));
        AddParameter(new("button", button ?? ""));
        AddParameter(EventParameter.NullableString("ad_attempt_id", adAttemptId));
        AddParameter(EventParameter.NullableInt("slot_index", slotIndex));
        AddParameter(new("options_count", optionsCount));
    }

    public override string event_name => "offer_button_clicked";

    public override bool HighPriority => true;
}

/// <summary>
/// Adds no parameters of its own: context and custom bag go straight to the base class.
/// </summary>
public sealed class OfferExpiredAnalyticsEvent(OfferContext ctx, OfferCustomParams? custom) : OfferAnalyticsEvent(ctx, custom)
{
    public override string event_name => "offer_expired";
}

public sealed class OfferPurchaseClickedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferPurchaseClickedAnalyticsEvent(
        OfferContext ctx, string? purchaseGuid, string? productId, int? stepNumber, OfferItems items, int? slotIndex,
        int optionsCount, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableInt("step_number", stepNumber));
        // The word tells in which role the items are reported: "clicked" here, "purchased" on
        // delivery and "claimed" for a step. Keep them distinct, since the same items can pass
        // through more than one of these events.
        AddItems("clicked", items);
        AddParameter(new("purchase_guid", purchaseGuid ?? ""));
        AddParameter(new("product_id", productId ?? ""));
        AddParameter(EventParameter.NullableInt("slot_index", slotIndex));
        AddParameter(new("options_count", optionsCount));
    }

    public override string event_name => "offer_purchase_clicked";

    public override bool HighPriority => true;
}

public sealed class OfferPurchaseFailedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferPurchaseFailedAnalyticsEvent(
        OfferContext ctx, string? purchaseGuid, string? productId, string? failureStage,
        string? reason, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableString("purchase_guid", purchaseGuid));
        // A null stage counts as a failure by the store, so a caller that fails earlier has to say
        // "local" or "validation" itself.
        AddParameter(new("failure_stage", failureStage ?? "store"));
        AddParameter(EventParameter.NullableString("reason", reason));
        // Here the product id goes into the nested custom object, while the clicked and purchased
        // events have it at the top level. A query that joins the three has to look in both
        // places.
        AddNestedParameter(CustomParametersObject, EventParameter.NullableString("product_id", productId));
    }

    public override string event_name => "offer_purchase_failed";

    public override bool HighPriority => true;
}

public sealed class OfferPurchasedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferPurchasedAnalyticsEvent(
        OfferContext ctx, PurchaseDelivery delivery, int? stepNumber, OfferItems items, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableInt("step_number", stepNumber));
        AddItems("purchased", items);
        // Guid, transaction, product and grant come from the delivery, not from the caller, so
        // they describe what was actually delivered. A missing guid or product becomes an empty
        // text, while transaction and grant stay nullable.
        AddParameter(new("purchase_guid", delivery.PurchaseGuid ?? ""));
        AddParameter(EventParameter.NullableString("transaction_id", delivery.TransactionId));
        AddParameter(new("product_id", delivery.ProductId ?? ""));
        AddParameter(EventParameter.NullableString("grant_id", delivery.GrantId));
    }

    public override string event_name => "offer_purchased";

    public override bool HighPriority => true;
}

public sealed class OfferSettledAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferSettledAnalyticsEvent(OfferContext ctx, string? reason, int pendingRewardCount, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // A null reason is reported as "expired", so an offer that ends in another way, such as by
        // being completed, needs its reason passed in.
        AddParameter(new("reason", reason ?? "expired"));
        AddParameter(new("pending_reward_count", pendingRewardCount));
    }

    public override string event_name => "offer_settled";

    public override bool HighPriority => true;
}

public sealed class OfferShownAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferShownAnalyticsEvent(
        OfferContext ctx, string? placement, string? trigger, int? slotIndex, int optionsCount, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // For example, a call with null trigger, placement and slot is reported with trigger
        // "manual", placement "main_menu" and a null slot_index.
        AddParameter(new("trigger", trigger ?? "manual"));
        AddParameter(new("placement", placement ?? "main_menu"));
        AddParameter(EventParameter.NullableInt("slot_index", slotIndex));
        AddParameter(new("options_count", optionsCount));
    }

    public override string event_name => "offer_shown";
}

public sealed class OfferStartedAnalyticsEvent(OfferContext ctx, OfferCustomParams? custom) : OfferAnalyticsEvent(ctx, custom)
{
    public override string event_name => "offer_started";
}

public sealed class OfferStepClaimedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferStepClaimedAnalyticsEvent(
        OfferContext ctx, int? stepNumber, string? stepType, OfferItems items, bool isAutoClaim, string? grantId,
        string? adAttemptId, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(EventParameter.NullableInt("step_number", stepNumber));
        // The same fallback as in the step reached event, so a step without a type is "free" in
        // both and the two still match.
        AddParameter(new("step_type", stepType ?? "free"));
        AddItems("claimed", items);
        AddParameter(new("is_auto_claim", isAutoClaim));
        AddParameter(new("grant_id", grantId ?? ""));
        // Added through AddIfPresent, as in the step reached event, whereas the button event adds
        // ad_attempt_id as a nullable parameter every time.
        AddIfPresent("ad_attempt_id", adAttemptId);
    }

    public override string event_name => "offer_step_claimed";

    public override bool HighPriority => true;
}

public sealed class OfferStepReachedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferStepReachedAnalyticsEvent(
        OfferContext ctx, int stepNumber, string? stepType, long? target, string? adAttemptId, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(new("step_number", stepNumber));
        AddParameter(new("step_type", stepType ?? "free"));
        AddParameter(EventParameter.NullableInt("target", target));
        AddIfPresent("ad_attempt_id", adAttemptId);
    }

    public override string event_name => "offer_step_reached";
}

public sealed class OfferTriggerReceivedAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferTriggerReceivedAnalyticsEvent(OfferContext ctx, string? trigger, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // Shares the "manual" fallback with the shown event, so a null trigger passed to both
        // gives the same value in both.
        AddParameter(new("trigger", trigger ?? "manual"));
    }

    public override string event_name => "offer_trigger_received";
}

public sealed class OfferViewCloseAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferViewCloseAnalyticsEvent(OfferContext ctx, string? viewType, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        // Has to keep the same fallback as the view open event; with different words, an opening
        // and its closing could no longer be paired by view_type.
        AddParameter(new("view_type", viewType ?? "main"));
    }

    public override string event_name => "offer_view_close";
}

public sealed class OfferViewOpenAnalyticsEvent : OfferAnalyticsEvent
{
    public OfferViewOpenAnalyticsEvent(OfferContext ctx, string? viewType, OfferCustomParams? custom)
        : base(ctx, custom)
    {
        AddParameter(new("view_type", viewType ?? "main"));
    }

    public override string event_name => "offer_view_open";
}
