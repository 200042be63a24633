using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>Also keeps the offer's skin, and counts the purchases of a sale window.</summary>
public sealed class DynamicDorvoChoiceOfferState : ChoiceOfferState
{
    public string VariantId { get; set; } = "";

    /// <summary>The account that it belongs to, since it isn't part of the cloud save. Empty in older saves.</summary>
    public string OwnerId { get; set; } = "";

    /// <summary>The start of the window in which the offer started; 0 if it started outside of one.</summary>
    public long WindowStartMs { get; set; }

    public int WindowBuys { get; set; }

    /// <summary>The start of the window that <see cref="WindowBuys"/> counts.</summary>
    public long WindowBuysStartMs { get; set; }

    public int WindowBuyCount(DynamicDorvoChoiceOfferWindow window) => WindowBuysStartMs == window.StartMs ? WindowBuys : 0;

    public override ChoiceOfferPurchaseOutcome RecordPurchase(long nowMs, string productId, long cooldownMs)
    {
        var outcome = base.RecordPurchase(nowMs, productId, cooldownMs);
        if (outcome != ChoiceOfferPurchaseOutcome.Recorded || WindowStartMs <= 0) return outcome;
        WindowBuys = WindowBuysStartMs == WindowStartMs ? WindowBuys + 1 : 1;
        WindowBuysStartMs = WindowStartMs;
        return outcome;
    }

    public override void CarryOver(ChoiceOfferState previous)
    {
        base.CarryOver(previous);
        if (previous is not DynamicDorvoChoiceOfferState counted) return;
        OwnerId = counted.OwnerId;
        WindowBuys = counted.WindowBuys;
        WindowBuysStartMs = counted.WindowBuysStartMs;
    }
}
