namespace Core.LiveOps.PushTheTempo;

/// <summary>The open window of a slot or, between two, its next one.</summary>
public readonly record struct PushTheTempoWindow(int Slot, string? EventId, long StartMs, long EndMs, long NextStartMs)
{
    public static PushTheTempoWindow None => default;

    public bool HasWindow => !string.IsNullOrEmpty(EventId) && StartMs < EndMs;

    public bool IsActiveAt(long nowMs) => HasWindow && StartMs <= nowMs && nowMs < EndMs;

    public bool IsUpcomingAt(long nowMs) => HasWindow && nowMs < StartMs;
}
