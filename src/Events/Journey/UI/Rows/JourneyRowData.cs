using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>All that a row of the ladder shows.</summary>
/// <param name="Selected">Its background is the one on the menu.</param>
/// <param name="SlotFill">How much of the row's own slot the bar fills, from 0 to 1.</param>
/// <param name="TopFill">The same for the stretch from the slot's top to the next row.</param>
/// <param name="AboveStarted">The bar goes on in the next row.</param>
public readonly record struct JourneyRowData(
    string MilestoneId, int UnlockLevel, JourneyRewardKind Kind, IReadOnlyList<ShopReward> Rewards, string? MetaId,
    bool Reached, bool Claimed, bool Selected, bool IsLadderBottom, bool IsLadderTop,
    float SlotFill = 0, float TopFill = 0, bool AboveStarted = false)
{
    public bool IsMeta => Kind == JourneyRewardKind.Meta;

    public bool HasBackground => IsMeta && !string.IsNullOrEmpty(MetaId);

    public bool Claimable => Reached && !Claimed;

    /// <summary>At its own level the bar stands in the middle of a regular rung, and at the foot of a postcard.</summary>
    public float SlotStartLevel => IsMeta ? UnlockLevel : UnlockLevel - 1f;

    public float SlotEndLevel => UnlockLevel + 1f;

    public JourneyRowData WithFills(float slotFill, float topFill, bool aboveStarted) =>
        this with { SlotFill = slotFill, TopFill = topFill, AboveStarted = aboveStarted };

    public JourneyRowData WithSelected(bool selected) => this with { Selected = selected };

    public JourneyRowData AsClaimed() => this with { Claimed = true };
}
