using Core.Shop.Data;
using Engine.Drawing;

namespace Core.LiveOps.DailyTask;

/// <summary>A milestone of the lightning bar, as it is authored and shown.</summary>
public sealed class LightningThresholdReward
{
    [Authored] public int Threshold { get; set; } = 100;

    [Authored] public Sprite? Icon { get; set; }

    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
