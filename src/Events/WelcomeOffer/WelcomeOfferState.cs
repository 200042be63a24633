using Core.Shop.Data;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>The saved record of the welcome offer.</summary>
public sealed class WelcomeOfferState : PresentedRoundState
{
    public string ProductId { get; set; } = "";

    /// <summary>As they were at the start; only older saves lack them.</summary>
    public List<ShopReward>? Rewards { get; set; }

    public int ContentVersion { get; set; }

    public bool Purchased { get; set; }
    public string? PurchaseGuid { get; set; }
    public string? PurchaseGrantId { get; set; }
    public bool ExpiredEventSent { get; set; }
}
