using Core.LiveOps;
using Engine.Loop;

namespace Game.Tests.LiveOps;

public sealed class ScheduleTests : IDisposable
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

    [Theory]
    [InlineData(0, 0)]
    [InlineData(3, -3)]
    [InlineData(-12, 12)]
    public void A_local_day_begins_at_the_players_midnight(int offset, int start)
    {
        Time.Provider = new ManualTimeProvider(Repeatable.Noon)
        {
            Zone = TimeZoneInfo.CreateCustomTimeZone("Test", TimeSpan.FromHours(offset), "", ""),
        };
        long midnight = WeeklyWindowSchedule.ToUnixMs(new DateTime(2026, 1, 5));
        Assert.Equal(
            new(true, midnight + start * Hour, midnight + (start + 24) * Hour, midnight + (start + 24) * Hour),
            FixedPeriodSchedule.LocalDays.Resolve(midnight + 12 * Hour));
    }

    public void Dispose() => Repeatable.Begin();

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
