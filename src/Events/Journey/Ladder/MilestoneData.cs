using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>One rung of the journey.</summary>
public sealed record MilestoneData
{
    /// <summary>Names the rung in payouts and reports. Progress goes by the level alone.</summary>
    [Authored] public string Id { get; init; } = "";

    [Authored] public int UnlockLevel { get; init; }
    [Authored] public JourneyRewardKind Kind { get; init; }
    [Authored] public List<ShopReward> Rewards { get; init; } = [];

    /// <summary>The background that a meta rung unlocks.</summary>
    [Authored] public string? MetaId { get; init; }

    public bool IsMeta => Kind == JourneyRewardKind.Meta;

    public bool HasBackground => IsMeta && !string.IsNullOrEmpty(MetaId);
}
