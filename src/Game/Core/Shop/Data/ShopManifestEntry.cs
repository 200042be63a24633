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
}
