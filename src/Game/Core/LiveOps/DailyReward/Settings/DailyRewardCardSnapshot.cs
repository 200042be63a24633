using Core.Shop.Data;

namespace Core.LiveOps.DailyReward;

/// <summary>One card of the pool, as it is authored and as a run saves it.</summary>
public sealed class DailyRewardCardSnapshot
{
    /// <summary>Null for an empty slot, which is never drawn or dealt.</summary>
    [Authored] public ShopReward? Reward { get; set; }

    /// <summary>The card's chance of being won, relative to the others.</summary>
    [Authored] public int Weight { get; set; }
}
