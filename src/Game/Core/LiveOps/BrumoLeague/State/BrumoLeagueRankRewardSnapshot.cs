using Core.Shop.Data;

namespace Core.LiveOps.BrumoLeague;

/// <summary>What one rank paid when the week began.</summary>
public sealed class BrumoLeagueRankRewardSnapshot
{
    public List<ShopReward> Rewards { get; set; } = [];
}
