using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>
/// The saved record of a choice offer, and its rules. It holds the goods as they were at the start; the cooldown and the count of
/// offers outlive the offer.
/// </summary>
public abstract class ChoiceOfferState : TimedRoundState
{
    public List<ChoiceOfferPackageDto> Packages { get; set; } = [];
    public string BuyAllProductId { get; set; } = "";
    public int TriggerLevel { get; set; }

    /// <summary>The name of <see cref="RoundState.IntroShown"/> in old saves.</summary>
    public bool AutoShown { set => IntroShown |= value; }

    public bool Purchased { get; set; }
    public string PurchasedProductId { get; set; } = "";
    public List<ShopReward> GrantedRewards { get; set; } = [];
    public bool RevealPending { get; set; }
    public bool Settled { get; set; }
    public bool ExpiredEventSent { get; set; }
    public bool SettledEventSent { get; set; }
    public string? PurchaseGuid { get; set; }
    public string? PurchaseGrantId { get; set; }
    public long CooldownUntilMs { get; set; }
    public int TriggerCount { get; set; }

    [JsonIgnore] public bool CanClear => HasEvent && Settled && !RevealPending;

    [JsonIgnore] public ChoiceOfferGoods Goods => new(Packages, BuyAllProductId);

    public bool IsLive(long nowMs) => HasEvent && !Settled && !Purchased && nowMs < EndMs;

    public bool IsEnded(long nowMs) => HasEvent && nowMs >= EndMs;

    /// <summary>Call only on a state without an offer.</summary>
    public void Start(string eventId, long nowMs, long durationMs, ChoiceOfferGoods goods, int triggerLevel)
    {
        EventId = eventId;
        StartMs = nowMs;
        EndMs = nowMs + Math.Max(0, durationMs);
        TriggerLevel = triggerLevel;
        Packages = [.. goods.Packages.Select(static package => package.Clone())];
        BuyAllProductId = goods.BuyAllProductId;
        TriggerCount++;
    }

    /// <summary>Ignores the end time: a late purchase is recorded as long as the offer is still saved.</summary>
    public virtual ChoiceOfferPurchaseOutcome RecordPurchase(long nowMs, string productId, long cooldownMs)
    {
        if (!HasEvent) return ChoiceOfferPurchaseOutcome.NoEvent;
        if (Goods.SlotIndexFor(productId) == null) return ChoiceOfferPurchaseOutcome.UnknownProduct;
        if (Purchased) return ChoiceOfferPurchaseOutcome.AlreadyPurchased;

        Purchased = true;
        Settled = true;
        PurchasedProductId = productId;
        GrantedRewards = Goods.RewardsFor(productId);
        RevealPending = GrantedRewards.Count > 0;
        CooldownUntilMs = nowMs + Math.Max(0, cooldownMs);
        return ChoiceOfferPurchaseOutcome.Recorded;
    }

    /// <summary>Ends an offer whose time is up. Its cooldown runs from its end, however late that is noticed.</summary>
    public bool Settle(long nowMs, long cooldownMs)
    {
        if (Settled || !IsEnded(nowMs)) return false;
        Settled = true;
        CooldownUntilMs = Math.Max(CooldownUntilMs, EndMs + Math.Max(0, cooldownMs));
        return true;
    }

    /// <summary>Takes over what outlives the offer of an earlier record.</summary>
    public virtual void CarryOver(ChoiceOfferState previous)
    {
        CooldownUntilMs = previous.CooldownUntilMs;
        TriggerCount = previous.TriggerCount;
    }
}

/// <summary>What the saved offer did with a delivered product.</summary>
public enum ChoiceOfferPurchaseOutcome
{
    Recorded = 0,
    AlreadyPurchased = 1,
    NoEvent = 2,
    UnknownProduct = 3,
}
