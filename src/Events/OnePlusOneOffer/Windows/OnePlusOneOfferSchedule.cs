namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The windows of all sale days. Of two that overlap, the one that opened first holds.</summary>
/// <param name="variants">By sale day; null for one that is switched off.</param>
/// <param name="useLocalTime">They follow the player's clock instead of UTC.</param>
public sealed class OnePlusOneOfferSchedule(IProgressOfferSchedule?[] variants, bool useLocalTime = false)
{
    public static OnePlusOneOfferSchedule Weekly(IEnumerable<DayOfWeek?> days, TimeSpan startTime, long windowMs, bool useLocalTime)
    {
        var end = startTime + TimeSpan.FromMilliseconds(Math.Clamp(windowMs, 60_000, 7 * TimeSpan.MillisecondsPerDay));
        return new([.. days.Select(day => day != null ? WindowOf(day.Value) : null)], useLocalTime);

        WeeklyWindowSchedule WindowOf(DayOfWeek day) =>
            new(day, startTime, (DayOfWeek)(((int)day + end.Days) % 7), end - TimeSpan.FromDays(end.Days));
    }

    /// <summary>The sale days take turns, minutes apart.</summary>
    public static OnePlusOneOfferSchedule DebugGrid(long windowMs, long gapMs, int variantCount)
    {
        long turnMs = windowMs + gapMs;
        return new(
            [.. Enumerable.Range(0, variantCount).Select(i =>
                new FixedPeriodSchedule(windowMs, turnMs * variantCount - windowMs, turnMs * i))]);
    }

    public OnePlusOneOfferWindow Resolve(long nowMs)
    {
        long offsetMs = useLocalTime ? FixedPeriodSchedule.LocalUtcOffsetMs(nowMs) : 0;
        OnePlusOneOfferWindow open = OnePlusOneOfferWindow.None, upcoming = OnePlusOneOfferWindow.None;
        for (int i = 0; i < variants.Length; i++)
        {
            if (variants[i]?.Resolve(nowMs + offsetMs) is not { } window) continue;
            long startMs = window.StartMs - offsetMs;
            bool isOpen = window.Active && nowMs >= startMs;
            ref var choice = ref isOpen ? ref open : ref upcoming;
            if (!choice.HasWindow || startMs < choice.StartMs)
                choice = new(isOpen, i, startMs, window.EndMs - offsetMs, isOpen ? window.NextStartMs - offsetMs : startMs);
        }

        if (!open.HasWindow) return upcoming;
        return upcoming.HasWindow ? open with { NextStartMs = Math.Min(open.NextStartMs, upcoming.StartMs) } : open;
    }
}
