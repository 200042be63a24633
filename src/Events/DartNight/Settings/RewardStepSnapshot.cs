using Core.Shop.Data;

namespace Core.LiveOps.DartNight;

/// <summary>A step of the track, as it is authored and as a night keeps it.</summary>
public sealed class RewardStepSnapshot
{
    /// <summary>Counts from the start of the night.</summary>
    [Authored] public int TargetScore { get; set; }

    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
