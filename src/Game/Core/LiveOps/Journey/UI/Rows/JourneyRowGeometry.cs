namespace Core.LiveOps.Journey;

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
