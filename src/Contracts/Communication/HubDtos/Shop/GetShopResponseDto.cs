/*
 * Describes a storefront by its offers and custom values, with a version text that a device can
 * name in GetShopDto.KnownVersion. SaveIAPRecordsResponseDto can carry one as well.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Shop;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The storefront, as an answer or as a push.</summary>
[MessagePackObject]
public sealed class GetShopResponseDto
{
    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("shop_version")] public string ShopVersion { get; set; } = "";

    /// <summary>
    /// Look at this before the offers: when it is true, an empty list does not mean an empty shop.
    /// </summary>
    [Key(2), JsonPropertyName("not_modified")] public bool NotModified { get; set; }

    [Key(3), JsonPropertyName("storefront_key")] public string? StorefrontKey { get; set; }

    /// <summary>When to ask again. Below 1 the device decides.</summary>
    [Key(4), JsonPropertyName("refresh_after_epoch_seconds")] public int RefreshAfterEpochSeconds { get; set; }

    /// <summary>
    /// A key can be present with a null value.
    /// </summary>
    [Key(5), JsonPropertyName("custom")] public Dictionary<string, ShopValue?> Custom { get; set; } = [];

    [Key(6), JsonPropertyName("offers")] public List<ShopOfferDto> Offers { get; set; } = [];
}
