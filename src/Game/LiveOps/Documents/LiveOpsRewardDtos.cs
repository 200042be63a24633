using Core.Shop.Data;

namespace Core.LiveOps;

/// <summary>Converts and checks lists of rewards. Conversions give new lists of new objects, without missing entries.</summary>
public static class LiveOpsRewardDtos
{
    public static List<ShopReward> ToShopRewards(IEnumerable<LiveOpsRewardDto?>? lines) =>
        [.. (lines ?? []).OfType<LiveOpsRewardDto>().Select(static line => line.ToShopReward())];

    public static List<LiveOpsRewardDto> From(IEnumerable<ShopReward?>? rewards) =>
        [.. (rewards ?? []).OfType<ShopReward>().Select(LiveOpsRewardDto.From)];

    public static List<ShopReward> Copy(IEnumerable<ShopReward?>? rewards) => ToShopRewards(From(rewards));

    /// <summary>False for a line that pays nothing, or what is no prize.</summary>
    public static bool IsPayable(LiveOpsRewardDto? line) => line is { Amount: > 0, IsPrize: true };

    /// <param name="label">Names the list in its document, such as "step 2".</param>
    /// <param name="own">What the event itself counts, and may therefore pay.</param>
    public static void Validate(
        IReadOnlyList<LiveOpsRewardDto?>? lines, string label, List<string> problems, bool allowEmpty, GameResourceType? own = null)
    {
        if (lines is not { Count: > 0 } && !allowEmpty) problems.Add($"{label} grants nothing");
        foreach (var (index, line) in (lines ?? []).Index())
        {
            if (line is not { Amount: > 0 })
                problems.Add($"{label} reward {index} pays nothing (type {line?.Type}, amount {line?.Amount})");
            else if (!line.IsKnownType)
                problems.Add($"{label} reward {index} is type {line.Type}, which this build doesn't define");
            else if (!line.IsPrize && line.Type != (int?)own)
                problems.Add($"{label} reward {index} is {(GameResourceType)line.Type}, which is lost outside its own event or level");
        }
    }
}
