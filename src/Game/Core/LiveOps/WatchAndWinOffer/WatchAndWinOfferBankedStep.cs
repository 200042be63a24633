using Core.Shop.Data;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>A reached step that waits to be paid.</summary>
public sealed class WatchAndWinOfferBankedStep
{
    public string? EventId { get; init; }

    /// <summary>Null for what came from the bank of an old save.</summary>
    public int? StepNumber { get; init; }

    public List<ShopReward> Rewards { get; init; } = [];

    public string? GrantId { get; init; }

    public string? AdAttemptId { get; init; }
}
