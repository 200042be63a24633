using Core.Analytics.Offers;
using Core.Texts;

namespace Core.LiveOps;

/// <summary>The screen of an offer that sells one product, and stops selling it in its last minute.</summary>
public abstract class PaidOfferPopup<T> : LiveOpsPopup<T> where T : Service<T>, ILiveOpsFeature
{
    const long MinRemainingToBuyMs = 60_000;
    const string ExpiredWarningKey = "live_ops.offer_has_expired", EndingSoonWarningKey = "progress_offer.cant_buy_ending_soon";

    protected bool IsPurchaseInFlight { get; private set; }

    /// <summary>Reported with the purchase, for an offer that has steps.</summary>
    protected virtual int? StepNumber => null;

    protected override bool StaysWhenSwitchedOff => IsPurchaseInFlight;

    protected override void OnOpen()
    {
        IsPurchaseInFlight = false;
        base.OnOpen();
    }

    /// <summary>The store has answered. The screen may be hidden by then.</summary>
    protected virtual void OnPurchaseComplete(bool success) { }

    protected void Buy(OfferContext context, OfferItems items, OfferCustomParams? custom = null)
    {
        if (IsPurchaseInFlight || !Feature.IsFeatureEnabled || string.IsNullOrEmpty(context.OfferId)) return;
        if (Feature.RemainingMs < MinRemainingToBuyMs)
        {
            var (reason, warning) = Feature.HasActiveEvent
                ? ("ending_soon", EndingSoonWarningKey) : ("offer_expired", ExpiredWarningKey);
            OfferPurchaseFlow.RejectLocally(context, context.OfferId, reason, StepNumber, items, null, optionsCount: 1, custom);
            Hub.ShowWarningText(Loc.Get(warning));
            return;
        }

        IsPurchaseInFlight = true;
        Refresh();
        if (!OfferPurchaseFlow.Buy(context, context.OfferId, OnAnswered, StepNumber, items, null, optionsCount: 1, custom))
            Hub.ShowPurchaseFailedUI(true);
    }

    void OnAnswered(bool success)
    {
        IsPurchaseInFlight = false;
        if (this == null) return;
        OnPurchaseComplete(success);
        if (IsOpen) OnServiceChanged();
    }
}
