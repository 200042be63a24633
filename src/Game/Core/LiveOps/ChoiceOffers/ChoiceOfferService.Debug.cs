using Core.Shop;
using DorvoBrumo.IAP;
using static Core.LiveOps.StatusText;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>Commands and status for the options panel.</summary>
public abstract partial class ChoiceOfferService<TSelf, TState>
{
    public string DebugPackages => string.Concat(Goods.Packages.Select(static (package, i) => $"{i + 1}: {package.ProductId} → "
        + string.Join(", ", package.ToShopRewards().Select(static reward => $"{reward.Amount}× {reward.Type}")) + "\n"))
        + "all: " + Goods.BuyAllProductId;

    /// <summary>The end of a status line; null if there is neither an offer nor a cooldown.</summary>
    protected string? RecordStatus => HasEvent
        ? $" | offer {EventId} ends {FormatUtc(State.EndMs)} ({RemainingMs / TimeSpan.MillisecondsPerMinute} min left), "
            + $"auto-shown {YesOrNo(AutoShown)}, bought {(Purchased ? PurchasedProductId : "no")}, "
            + $"settled {YesOrNo(State.Settled)}, reveal {(HasPendingReveal ? "pending" : "none")}"
        : IsCoolingDown ? " | no offer: cooling down until " + FormatUtc(CooldownUntilMs) : null;

    public string DebugStateJson() => LiveOpsJson.WriteIndented(State);

    /// <summary>Starts an offer in spite of a cooldown; below one minute it lasts as long as the settings say.</summary>
    public virtual bool DebugTriggerNow(int minutes)
    {
        if ((HasEvent ? "an offer is already on record — end or reset it first." : DebugTriggerRefusal()) is { } refusal)
        {
            Warn(refusal);
            return false;
        }

        State.CooldownUntilMs = 0;
        StartOffer(minutes > 0 ? minutes * TimeSpan.MillisecondsPerMinute : DurationMs, isManual: true);
        return true;
    }

    public virtual void DebugResetEvent()
    {
        if (HasEvent && !State.SettledEventSent) SendSettled("cancelled", LifecycleCustom);
        State = new TState();
        SaveTickAndNotify();
    }

    public void DebugSkipCooldown()
    {
        if (CooldownUntilMs == 0) return;
        State.CooldownUntilMs = 0;
        SaveTickAndNotify();
    }

    public void DebugSimulatePurchase(string productId)
    {
        if (FindManifestEntry(productId) is { } entry)
            ShopProductRegistrar.Grant(
                entry, PurchaseDelivery.Simulated(productId, Kind.OfferType, NoneIfEmpty(EventId), productId));
        else Warn($"no {Kind.Flag} manifest entry for '{productId}' — nothing to simulate.");
    }

    protected static string DescribeSource(bool hasDoc, bool hasTuning) =>
        hasDoc ? " | document" : hasTuning ? " | tuning asset" : " | baked defaults";

    /// <summary>Why not even the options panel can start an offer; null if it can.</summary>
    protected abstract string? DebugTriggerRefusal();
}
