namespace Core.Shop.Data;

/// <summary>A product that the game itself offers.</summary>
public sealed class ShopManifestEntry
{
    [Authored] public string ProductId { get; set; } = "";

    /// <summary>Remembers that it was bought, for a product that then disappears.</summary>
    [Authored] public string HideAfterPurchaseKey { get; set; } = "";

    [Authored] public bool RemovesAds { get; set; }

    /// <summary>0 for good.</summary>
    [Authored] public int RemoveAdsMinutes { get; set; }

    [Authored] public List<ShopReward> Rewards { get; set; } = [];

    /// <summary>Shown while the store has no price.</summary>
    [Authored] public float PriceUSD { get; set; }

    public long GetRewardAmount(GameResourceType type) => Rewards.Find(reward => reward.Type == type)?.Amount ?? 0;
}
