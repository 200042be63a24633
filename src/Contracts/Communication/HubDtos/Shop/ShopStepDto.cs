/*
 * Describes one step of a ShopOfferDto: a product, its rewards and a price.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Shop;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>What one purchase of an offer gives.</summary>
[MessagePackObject]
public sealed class ShopStepDto
{
    /// <summary>The store's product.</summary>
    [Key(0), JsonPropertyName("sku")] public string? Sku { get; set; }

    /// <summary>
    /// Entries can be null, so a reader must test each one.
    /// </summary>
    [Key(1), JsonPropertyName("rewards")] public List<ShopRewardDto?> Rewards { get; set; } = [];

    [Key(2), JsonPropertyName("custom")] public Dictionary<string, ShopValue?> Custom { get; set; } = [];

    /// <summary>
    /// In whole cents: 499 stands for 4.99 dollars.
    /// </summary>
    [Key(3), JsonPropertyName("price_usd_cents")] public int PriceUsdCents { get; set; }
}
