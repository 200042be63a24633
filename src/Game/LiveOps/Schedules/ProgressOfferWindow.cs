using System.Globalization;

namespace Core.LiveOps;

/// <summary>The window that is open or, between two, the next one. Its end is not part of it.</summary>
public readonly record struct ProgressOfferWindow(bool Active, long StartMs, long EndMs, long NextStartMs)
{
    /// <summary>Whether that is the id of this window's event: a prefix and the window's start.</summary>
    public bool HasId(string? id, string prefix) => id?.StartsWith(prefix, StringComparison.Ordinal) == true
        && long.TryParse(id.AsSpan(prefix.Length), CultureInfo.InvariantCulture, out long startMs) && startMs == StartMs;

    /// <summary>The answer at a time, given the start of the window that has begun most recently.</summary>
    public static ProgressOfferWindow At(long nowMs, long startMs, long durationMs, long periodMs)
    {
        long next = startMs + periodMs;
        return nowMs < startMs + durationMs
            ? new(true, startMs, startMs + durationMs, next) : new(false, next, next + durationMs, next);
    }
}
