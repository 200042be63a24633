using Core.Shop.Data;

namespace Core.LiveOps.RoadRunner;

/// <summary>One step of the ladder, as it is authored and as a run saves it.</summary>
public sealed class RoadRunnerStepSnapshot
{
    /// <summary>Wins in a row since the step below, not a running total.</summary>
    [Authored] public int RequiredWinStreak { get; set; } = 1;

    [Authored] public ChestColor Chest { get; set; }
    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
