using System.Text.Json.Serialization;
using Core.Economy;
using ZarederIdeve.Contracts.Entities.IAP;

namespace Core.Shop;

/// <summary>The settings document of the level-end offers, which stand in the order of their pages.</summary>
public sealed class EgoConfigDto
{
    [JsonPropertyName("enabled")] public bool Enabled { get; init; }

    [JsonPropertyName("offers")]
    public List<EgoDto> Offers { get; init => field = value.FindAll(static offer => offer != null); } = [];

    [JsonIgnore] public bool HasValidOffer => Offers.Exists(static offer => offer.IsValid);

    public EgoDto? Find(string? sku) => Offers.Find(offer => offer.IsValid && offer.Sku == sku);
}

/// <summary>One level-end offer: a product, its look, and who may see it.</summary>
public sealed class EgoDto
{
    [JsonPropertyName("sku")] public string Sku { get; init; } = "";

    /// <summary>A key of the string table, or a text.</summary>
    [JsonPropertyName("title")] public string Title { get; init; } = "";

    /// <summary>Picks the page's template.</summary>
    [JsonPropertyName("style")] public string Style { get; init; } = "";

    /// <summary>Like <see cref="Title"/>; empty for no badge.</summary>
    [JsonPropertyName("badge")] public string Badge { get; init; } = "";

    /// <summary>A decimal, so that "NaN" is a bad value.</summary>
    [JsonPropertyName("price_usd")] public decimal PriceUsd { get; init; }

    [JsonPropertyName("min_level")] public int MinLevel { get; init; }

    [JsonPropertyName("min_install_days")] public int MinInstallDays { get; init; }

    /// <summary>0 or less for no limit.</summary>
    [JsonPropertyName("max_install_days")] public int MaxInstallDays { get; init; }

    [JsonPropertyName("non_payers_only")] public bool NonPayersOnly { get; init; }

    [JsonPropertyName("payers_only")] public bool PayersOnly { get; init; }

    [JsonPropertyName("one_time")] public bool OneTime { get; init; }

    [JsonPropertyName("rewards")]
    public List<EgoRewardDto> Rewards { get; init => field = value.FindAll(static reward => reward != null); } = [];

    [JsonIgnore] public bool IsValid => !string.IsNullOrWhiteSpace(Sku);

    /// <summary>What follows the last dot of the product id.</summary>
    [JsonIgnore] public string ShortName => Sku[(Sku.LastIndexOf('.') + 1)..];

    public bool Suits(int level, int installDays, bool payer) =>
        !(payer ? NonPayersOnly : PayersOnly) && level >= MinLevel
        && installDays >= MinInstallDays && (MaxInstallDays <= 0 || installDays <= MaxInstallDays);

    public List<Reward> ResolveRewards()
    {
        var resolved = new List<Reward>();
        foreach (var reward in Rewards)
        {
            if (reward.TryResolve(out var type)) resolved.Add(new Reward(type, reward.Amount));
        }

        return resolved;
    }

    /// <summary>The same rewards, for the record of a purchase.</summary>
    public List<IAPReward> RecordRewards() =>
        [.. Rewards.Where(static r => r.TryResolve(out _)).Select(static r => new IAPReward { Type = r.Id, Amount = r.Amount })];
}
