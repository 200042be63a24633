namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What one purchase of an offer gives.</summary>
public sealed class ShopStepDto
{
    /// <summary>The store's product.</summary>
    public string? Sku { get; set; }

    public List<ShopRewardDto?> Rewards { get; set; } = [];
}
