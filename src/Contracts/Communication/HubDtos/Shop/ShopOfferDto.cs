using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Entities.Shop;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>An offer of the server's shop, bought step by step.</summary>
[MessagePackObject]
public sealed class ShopOfferDto
{
    [Key(0), JsonPropertyName("offer_id")] public string OfferId { get; set; } = "";

    [Key(1), JsonPropertyName("tags")] public List<string> Tags { get; set; } = [];

    [Key(2), JsonPropertyName("steps")] public List<ShopStepDto> Steps { get; set; } = [];

    /// <summary>Purchases are counted anew when it changes.</summary>
    [Key(3), JsonPropertyName("reset_key")] public string ResetKey { get; set; } = "";

    /// <summary>How often the player has bought it, which picks the current step.</summary>
    [Key(4), JsonPropertyName("purchases")] public int Purchases { get; set; }

    /// <summary>Below 1 there is no limit.</summary>
    [Key(5), JsonPropertyName("max_purchases")] public int MaxPurchases { get; set; }

    [Key(6), JsonPropertyName("condition")] public ConditionDto? Condition { get; set; }

    [Key(7), JsonPropertyName("custom")] public Dictionary<string, ShopValue?> Custom { get; set; } = [];

    /// <summary>Counted from the first sight of the offer. 0 for never.</summary>
    [Key(8), JsonPropertyName("expires_after_seconds")] public int ExpiresAfterSeconds { get; set; }
}
