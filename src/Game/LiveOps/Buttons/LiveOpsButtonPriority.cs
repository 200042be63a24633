using static Core.LiveOps.LiveOpsButtonGroup;

namespace Core.LiveOps;

/// <summary>The order of buttons in a menu column: by group, then the longer window unless pinned, then by rank.</summary>
public static class LiveOpsButtonPriority
{
    public static LiveOpsButtonKind KindOf(LiveOpsButtonId id) =>
        id.Group > PinnedBottomOffer ? LiveOpsButtonKind.Event : LiveOpsButtonKind.Offer;

    public static bool IsPinned(LiveOpsButtonGroup group) => group is PinnedOffer or PinnedBottomOffer;

    public static double Score(long durationMs) => Math.Max(0, durationMs) / 1000.0;

    public static double Score(long startMs, long endMs) => Score(endMs - startMs);

    /// <summary>Negative if the first button stands above the second.</summary>
    public static int Compare(double aScore, LiveOpsButtonId aId, double bScore, LiveOpsButtonId bId)
    {
        int order = aId.Group - bId.Group;
        if (order == 0 && !IsPinned(aId.Group)) order = Math.Floor(bScore).CompareTo(Math.Floor(aScore));
        return order != 0 ? order : aId.Rank.CompareTo(bId.Rank);
    }
}

/// <summary>Offers stand in the menu's right column, events in its left.</summary>
public enum LiveOpsButtonKind
{
    Offer = 0,
    Event = 1,
}
