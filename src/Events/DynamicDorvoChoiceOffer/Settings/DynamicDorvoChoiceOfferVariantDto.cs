using System.Text.Json.Serialization;
using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The settings of one skin. Whatever it leaves out comes from the next source.</summary>
public sealed class DynamicDorvoChoiceOfferVariantDto
{
    /// <summary>Names a switch, off by default, that the skin depends on.</summary>
    [JsonPropertyName("ab_key")] public string? AbKey { get; set; }

    [JsonPropertyName("unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("duration_minutes")] public int? DurationMinutes { get; set; }
    [JsonPropertyName("cooldown_minutes")] public int? CooldownMinutes { get; set; }

    /// <summary>0 is Sunday.</summary>
    [JsonPropertyName("window_start_day")] public int? WindowStartDay { get; set; }

    [JsonPropertyName("window_start_hour")] public int? WindowStartHour { get; set; }
    [JsonPropertyName("window_hours")] public int? WindowHours { get; set; }
    [JsonPropertyName("window_local_time")] public bool? WindowLocalTime { get; set; }

    /// <summary>0 for no limit.</summary>
    [JsonPropertyName("window_max_buy_count")] public int? WindowMaxBuyCount { get; set; }

    [JsonPropertyName("packages")] public List<ChoiceOfferPackageDto?> Packages { get; set; } = [];
    [JsonPropertyName("buy_all_product")] public string? BuyAllProductId { get; set; }

    /// <summary>The price that is struck through is that of Buy All, grown by this.</summary>
    [JsonPropertyName("buy_all_discount_percent")] public int? BuyAllDiscountPercent { get; set; }

    /// <summary>Null if the block has no package.</summary>
    public List<ChoiceOfferPackageDto>? GetPackages() =>
        Packages.OfType<ChoiceOfferPackageDto>().ToList() is { Count: > 0 } packages ? packages : null;
}
