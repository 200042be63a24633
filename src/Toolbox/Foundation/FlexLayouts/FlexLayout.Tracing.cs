/*
 * Writes the layout's measurements to the log. The arranging code checks EnableLogs before each
 * call, which also saves building the strings, and calls TraceShares between measuring and sharing
 * out, so its sizes are those before any growing or shrinking.
 */
namespace Foundation.FlexLayouts;

/// <summary>Debug output: what the layout measured, and how it shared out the space.</summary>
public sealed partial class FlexLayout
{
    [Authored] public bool EnableLogs { get; set; }

    void Trace(string line) => Log.Message(line, this);

    void TraceShares(ReadOnlySpan<FlexItem> items, float room, float gap)
    {
        float total = 0, grow = 0, shrink = 0;
        foreach (ref readonly var item in items)
        {
            float size = item.Size[Main] + item.Margins[Main];
            Trace($"Child {item.Layout.Owner.Name} Width: {item.Size.X}, Height: {item.Size.Y}, MainSize: {item.Size[Main]}, "
                + $"CrossSize: {item.Size[Cross]}, MainSizeAddition: {size}, Grow: {item.Grow}, Shrink: {item.Shrink}");
            (total, grow, shrink) = (total + size, grow + item.Grow, shrink + item.Shrink);
        }

        // The remaining size matches the free space with which ShareOut begins: the room less
        // items, margins and gaps.
        Trace($"TotalMainSize: {total}, MainAxisSize: {room}, RemainingMainSize: {room - total - gap * (items.Length - 1)}, "
            + $"TotalGrow: {grow}, TotalShrink: {shrink}, Gap: {gap}");
    }
}
