namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>The windows of all sale days. Of two that overlap, the one that opened first holds.</summary>
/// <param name="variants">By sale day; null for one that is switched off.</param>
public sealed class OnePlusOneOfferSchedule(IProgressOfferSchedule?[] variants)
{
    public static OnePlusOneOfferSchedule Weekly(IEnumerable<DayOfWeek?> days, TimeSpan startTime, long windowMs, bool useLocalTime)
    {
        var end = startTime + TimeSpan.FromMilliseconds(Math.Clamp(windowMs, 60_000, 7 * TimeSpan.MillisecondsPerDay));
        return new([.. days.Select(day => day != null ? WindowOf(day.Value) : null)]);

        IProgressOfferSchedule WindowOf(DayOfWeek day)
        {
            var schedule =
                new WeeklyWindowSchedule(day, startTime, (DayOfWeek)(((int)day + end.Days) % 7), end - TimeSpan.FromDays(end.Days));
            return useLocalTime ? new LocalSchedule(schedule) : schedule;
        }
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
        OnePlusOneOfferWindow open = OnePlusOneOfferWindow.None, upcoming = OnePlusOneOfferWindow.None;
        for (int i = 0; i < variants.Length; i++)
        {
            if (variants[i]?.Resolve(nowMs) is not { } window) continue;
            bool isOpen = window.Active && nowMs >= window.StartMs;
            ref var choice = ref isOpen ? ref open : ref upcoming;
            if (!choice.HasWindow || window.StartMs < choice.StartMs)
                choice = new(isOpen, i, window.StartMs, window.EndMs, isOpen ? window.NextStartMs : window.StartMs);
        }

        if (!open.HasWindow) return upcoming;
        return upcoming.HasWindow ? open with { NextStartMs = Math.Min(open.NextStartMs, upcoming.StartMs) } : open;
    }
}
