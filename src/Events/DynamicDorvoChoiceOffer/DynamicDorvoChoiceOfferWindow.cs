namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>One week's sale window of a skin. Its end is not part of it.</summary>
public readonly record struct DynamicDorvoChoiceOfferWindow(long StartMs, long EndMs)
{
    public bool Contains(long nowMs) => nowMs >= StartMs && nowMs < EndMs;

    /// <summary>An offer of that length, started now, ends within the window.</summary>
    public bool Fits(long nowMs, long durationMs) => Contains(nowMs) && nowMs + Math.Max(0, durationMs) <= EndMs;
}
