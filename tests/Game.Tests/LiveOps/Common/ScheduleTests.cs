using Core.LiveOps;

namespace Game.Tests.LiveOps;

public sealed class ScheduleTests
{
    const long Hour = TimeSpan.MillisecondsPerHour;

    [Theory]
    [InlineData(10, 0, 25, true, 20, 30, 30)]
    [InlineData(10, 5, 24, true, 15, 25, 30)]
    [InlineData(10, 5, 25, false, 30, 40, 30)]      // the end is not part of the window
    [InlineData(0, -5, 7, true, 7, 8, 8)]
    public void A_fixed_period_answers_with_the_open_window_or_the_next(
        long duration, long cooldown, long now, bool active, long start, long end, long next) =>
        Assert.Equal(new(active, start, end, next), new FixedPeriodSchedule(duration, cooldown).Resolve(now));

    /// <summary>Hours count from a Monday's midnight.</summary>
    [Theory]
    [InlineData(DayOfWeek.Friday, 8, 130, true, 104, 176)]
    [InlineData(DayOfWeek.Friday, 8, 7, true, -64, 8)]
    [InlineData(DayOfWeek.Friday, 8, 8, false, 104, 176)]
    [InlineData(DayOfWeek.Monday, 8, 8, true, 8, 176)]
    [InlineData(DayOfWeek.Monday, 10, 9, false, 10, 176)]
    public void A_weekly_window_ends_on_Monday_at_eight(DayOfWeek day, int hour, long now, bool active, long start, long end)
    {
        long monday = WeeklyWindowSchedule.ToUnixMs(new DateTime(2026, 1, 5));
        var window = new WeeklyWindowSchedule(day, TimeSpan.FromHours(hour), DayOfWeek.Monday, TimeSpan.FromHours(8))
            .Resolve(monday + now * Hour);
        Assert.Equal((active, monday + start * Hour, monday + end * Hour), (window.Active, window.StartMs, window.EndMs));
    }
}
