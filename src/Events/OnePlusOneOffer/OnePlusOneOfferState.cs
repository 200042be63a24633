using Core.Shop.Data;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The saved record of one show, with both packs as they were at its start.</summary>
public sealed class OnePlusOneOfferState : TimedRoundState
{
    public string ProductId { get; set; } = "";
    public int Variant { get; set; }
    public long WindowStartMs { get; set; }

    /// <summary>The cycle's number within the sale window.</summary>
    public int CycleIndex { get; set; } = 1;

    public List<ShopReward> PaidRewards { get; set; } = [];
    public List<ShopReward> FreeRewards { get; set; } = [];
    public bool Purchased { get; set; }
    public bool FreeClaimed { get; set; }
    public bool FreeClaimedByExpiry { get; set; }
    public OnePlusOneOfferReveal PendingReveal { get; set; }
    public bool Settled { get; set; }
    public bool ExpiredEventSent { get; set; }
    public string? PurchaseGuid { get; set; }
    public string? PurchaseGrantId { get; set; }
    public string? FreeGrantId { get; set; }

    public bool SellsProduct(string? productId) => HasEvent && (ProductId.Length == 0 || ProductId == productId);
}
