using Core.Economy;
using ZarederIdeve.Contracts.Entities.IAP;

namespace Core.Shop;

/// <summary>One level-end offer: a product, its look, and who may see it.</summary>
public sealed class EgoDto
{
    public string Sku { get; init; } = "";

    /// <summary>A key of the string table, or a text.</summary>
    public string Title { get; init; } = "";

    /// <summary>Picks the page's template.</summary>
    public string Style { get; init; } = "";

    /// <summary>Like <see cref="Title"/>; empty for no badge.</summary>
    public string Badge { get; init; } = "";

    public float PriceUsd { get; init; }

    public int MinLevel { get; init; }

    public int MinInstallDays { get; init; }

    /// <summary>0 or less for no limit.</summary>
    public int MaxInstallDays { get; init; }

    public bool NonPayersOnly { get; init; }

    public bool PayersOnly { get; init; }

    public bool OneTime { get; init; }

    public List<EgoRewardDto> Rewards { get; init; } = [];

    public bool IsValid => !string.IsNullOrWhiteSpace(Sku);

    /// <summary>What follows the last dot of the product id.</summary>
    public string ShortName => Sku[(Sku.LastIndexOf('.') + 1)..];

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
