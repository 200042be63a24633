using Core.Shop.Data;

namespace Core.LiveOps.PowerPlay;

/// <summary>What one rank pays. Finishing on a rank that pays nothing loses the session.</summary>
public sealed class PowerPlayRankRewardSnapshot
{
    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
