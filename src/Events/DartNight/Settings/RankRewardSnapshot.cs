using Core.Shop.Data;

namespace Core.LiveOps.DartNight;

/// <summary>What one rank wins, as it is authored and as a night keeps it.</summary>
public sealed class RankRewardSnapshot
{
    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
