using Core.Shop.Data;

namespace Core.LiveOps.StepOffer;

/// <summary>A step as it is authored.</summary>
public sealed class StepOfferStepConfig
{
    [Authored] public StepOfferRewardKind Kind { get; set; }

    /// <summary>For a bought step: a row of the catalogue that is marked as a step offer's.</summary>
    [Authored] public string? ProductId { get; set; }

    [Authored] public List<ShopReward> Rewards { get; set; } = [];
}
