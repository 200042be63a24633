using Core.Shop.Data;

namespace Core.LiveOps.ProgressOffer;

/// <summary>One stage as it is authored, resolved and saved.</summary>
public sealed class ProgressOfferStageSnapshot
{
    [Authored] public int TargetWins { get; set; }

    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
