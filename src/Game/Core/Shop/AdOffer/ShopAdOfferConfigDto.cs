using System.Text.Json.Serialization;

namespace Core.Shop;

/// <summary>The settings of the shop's free video.</summary>
public sealed class ShopAdOfferConfigDto
{
    public const double DefaultCooldownSeconds = 86_400;

    [JsonPropertyName("enabled")] public bool Enabled { get; set; }

    /// <summary>Players who have bought something on this device don't see it.</summary>
    [JsonPropertyName("use_offline_payer_state")] public bool UseOfflinePayerState { get; set; } = true;

    [JsonPropertyName("cooldown_seconds")] public double CooldownSeconds { get; set; } = DefaultCooldownSeconds;

    [JsonPropertyName("rewards")] public List<ShopAdOfferRewardDto?>? Rewards { get; set; }

    [JsonPropertyName("version")] public string? Version { get; set; }

    [JsonIgnore] public bool HasValidReward => Rewards?.Exists(static reward => reward is { IsValid: true }) == true;
}
