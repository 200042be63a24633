namespace ZarederIdeve.Contracts.Monetization;

/// <summary>The values that the device counts by itself.</summary>
public static class MonetizationCounterSlots
{
    public static IReadOnlyList<string> Values { get; } =
    [
        MonetizationRequirementItems.ConsecutiveFailCount,
        MonetizationRequirementItems.ShopOpenCount,
        MonetizationRequirementItems.GoldSpentCount,
        MonetizationRequirementItems.SessionCount,
        MonetizationRequirementItems.LastFailedLevel,
        MonetizationRequirementItems.LevelSuccessCount,
    ];

    public static bool IsCounter(string? item) => Values.Contains(item);
}
