using Core.Economy;
using Core.Shop.Data;

namespace Core.Shop;

/// <summary>Shows the player how a purchase goes.</summary>
public sealed class PurchaseFlowController : Component
{
    public static PurchaseFlowController? Instance { get; private set; }

    /// <summary>Offers reveal what they sell on their own screens.</summary>
    public static bool RevealsOnPurchase(ShopManifestEntry? entry) => entry is { LevelEndOffer: false } && !entry.Sellers.Any();

    public static bool IsAdRemoval(Reward reward) => reward.Type is GameResourceType.NoAds or GameResourceType.TimedNoAds;
}
