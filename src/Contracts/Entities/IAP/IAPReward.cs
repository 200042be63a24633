using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Entities.IAP;

/// <summary>Something that a purchase has granted.</summary>
public sealed class IAPReward
{
    public IAPReward() { }

    public IAPReward(string? type, long amount) => (Type, Amount) = (type, amount);

    [JsonPropertyName("type")] public string? Type { get; set; }

    [JsonPropertyName("amount")] public long Amount { get; set; }
}
