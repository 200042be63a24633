using System.Text.Json.Serialization;

namespace Core.LiveOps.WelcomeBack;

/// <summary>One tier in the document.</summary>
public sealed record WelcomeBackTierDto(
    [property: JsonPropertyName("day")] int Day, [property: JsonPropertyName("r")] List<LiveOpsRewardDto?>? Rewards)
{
    /// <summary>Null if it pays nothing, or needs no absence.</summary>
    public WelcomeBackTier? ToTier()
    {
        var rewards = LiveOpsRewardDtos.ToShopRewards(Rewards?.Where(static line => line is { Amount: > 0, IsKnownType: true }));
        return Day > 0 && rewards.Count > 0 ? new WelcomeBackTier(Day, rewards) : null;
    }
}
