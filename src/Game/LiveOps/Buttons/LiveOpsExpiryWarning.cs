namespace Core.LiveOps;

/// <summary>An offer warns in its last ten minutes, until the player taps its button.</summary>
public static class LiveOpsExpiryWarning
{
    const long ThresholdMs = 10 * TimeSpan.MillisecondsPerMinute;

    public static bool ShouldShow(bool hasActiveEvent, long remainingMs, string? eventId, string? dismissedEventId) =>
        hasActiveEvent && remainingMs is > 0 and < ThresholdMs && !string.IsNullOrEmpty(eventId) && eventId != dismissedEventId;
}
