using System.Numerics;
using Engine.UI;

namespace Core.LiveOps.Journey;

/// <summary>What both kinds of row share: the level, a piece of the bar, and a lock that breaks.</summary>
public abstract class JourneyRow : Component
{
    [Authored] JourneySlotArt m_slotArt = null!;

    /// <summary>Marks the middle of the slot; the bottom of the fill if there is none.</summary>
    [Authored] Rect? m_slotCentreRect;

    /// <summary>The bar of the row below ends at this rectangle's bottom; without one, at the bottom of the fill.</summary>
    [Authored] Rect? m_barEntryRect;

    public string MilestoneId { get; private set; } = "";

    [Authored] public JourneyProgressFill ProgressFill { get; private set; } = null!;

    [Authored] protected Text LevelText { get; private set; } = null!;

    [Authored] protected BreakingLock Lock { get; private set; } = null!;

    public virtual void Bind(in JourneyRowData data)
    {
        MilestoneId = data.MilestoneId;
        m_slotArt.Apply(data.IsLadderBottom, data.IsLadderTop);
        SetProgressFill(data);
        Lock.Show(!data.Claimed);
    }

    public void SetProgressFill(in JourneyRowData data) => ProgressFill.SetFill(data.SlotFill, data.TopFill, data.AboveStarted);

    public JourneyRowGeometry Measure()
    {
        var (bottom, top) = HeightsOf(Get<Rect>()!);
        float piece = HeightsOf(ProgressFill.FillRect).Bottom;
        var slot = m_slotCentreRect != null ? HeightsOf(m_slotCentreRect) : (Bottom: piece, Top: piece);
        float entry = m_barEntryRect != null ? HeightsOf(m_barEntryRect).Bottom : piece;
        return new JourneyRowGeometry(
            top - bottom, piece - bottom, (slot.Bottom + slot.Top) / 2 - bottom, entry - bottom, ProgressFill.AuthoredSlotTop);
    }

    /// <summary>Rows are recycled: an animation asks this after each wait.</summary>
    protected bool StillShows(string milestoneId) => this != null && Owner.IsActive && MilestoneId == milestoneId;

    (float Bottom, float Top) HeightsOf(Rect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        return (Owner.ToLocal(corners[0]).Y, Owner.ToLocal(corners[1]).Y);
    }
}

/// <summary>The heights within one kind of row, from its bottom edge. The default stands for a kind not yet measured.</summary>
/// <param name="PieceBottom">Where the row's piece of the bar begins.</param>
/// <param name="BarEntry">Where the bar of the row below ends.</param>
/// <param name="AuthoredSlotTop">Above the piece's bottom; 0 for twice the centre's height.</param>
public readonly record struct JourneyRowGeometry(
    float RowHeight, float PieceBottom, float SlotCentre, float BarEntry, float AuthoredSlotTop = 0)
{
    public bool IsValid { get; } = true;

    public float ReachAboveRow => RowHeight - PieceBottom;

    public float SlotCentreHeight => MathF.Max(SlotCentre - PieceBottom, 0);

    public float SlotSpan => 2 * SlotCentreHeight;
}
