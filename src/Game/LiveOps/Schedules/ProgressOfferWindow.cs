namespace Core.LiveOps;

/// <summary>The window that is open or, between two, the next one. Its end is not part of it.</summary>
public readonly record struct ProgressOfferWindow(bool Active, long StartMs, long EndMs, long NextStartMs)
{
    /// <summary>
    /// Whether this is a later window than the one that began then. Starts less than half a window apart belong to the same window:
    /// a new time zone moves them by some hours.
    /// </summary>
    public bool IsAfter(long startMs) => StartMs - startMs > (EndMs - StartMs) / 2;

    /// <summary>The answer at a time, given the start of the window that has begun most recently.</summary>
    public static ProgressOfferWindow At(long nowMs, long startMs, long durationMs, long periodMs)
    {
        long next = startMs + periodMs;
        return nowMs < startMs + durationMs
            ? new(true, startMs, startMs + durationMs, next) : new(false, next, next + durationMs, next);
    }
}
