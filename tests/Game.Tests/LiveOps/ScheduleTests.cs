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

    /// <summary>The clocks go forward on January 7 and back on January 9, both at that hour of the old time.</summary>
    [Theory]
    [InlineData(2, 2.5)]     // the start is skipped on one day, and comes twice on another
    [InlineData(2, 1.5)]
    [InlineData(2, 10)]
    [InlineData(0, 0)]       // there is no midnight on one day
    [InlineData(1, 0)]       // midnight comes twice
    [InlineData(0, 23.5)]
    public void Each_local_day_has_one_window_which_starts_once(int changeHour, double startHour)
    {
        var clock = new ManualTimeProvider(Repeatable.Noon);
        Time.Provider = clock;
        var summer = TimeZoneInfo.AdjustmentRule.CreateAdjustmentRule(
            new DateTime(2020, 1, 1), new DateTime(2030, 12, 31), TimeSpan.FromHours(1), ChangeOn(7), ChangeOn(9));
        clock.Zone = TimeZoneInfo.CreateCustomTimeZone("Test", TimeSpan.FromHours(-1), "", "", "", [summer]);
        var schedule = new LocalSchedule(new FixedPeriodSchedule(20 * Hour, 4 * Hour, (long)(startHour * Hour)));

        List<(long Start, long End)> windows = [];
        long first = WeeklyWindowSchedule.ToUnixMs(new DateTime(2026, 1, 5));
        for (long now = first; now < first + 7 * 24 * Hour; now += 10 * TimeSpan.MillisecondsPerMinute)
        {
            var window = schedule.Resolve(now);
            Assert.Equal(window.Active, window.StartMs <= now && now < window.EndMs);
            Assert.True(window.Active || now < window.StartMs);
            Assert.True(window.NextStartMs > now);
            if (windows.Count == 0 || windows[^1] != (window.StartMs, window.EndMs)) windows.Add((window.StartMs, window.EndMs));
        }

        Assert.Equal(8, windows.Count);
        Assert.All(windows.Zip(windows.Skip(1)), pair => Assert.InRange(pair.Second.Start - pair.First.Start, 23 * Hour, 25 * Hour));

        TimeZoneInfo.TransitionTime ChangeOn(int day) =>
            TimeZoneInfo.TransitionTime.CreateFixedDateRule(default(DateTime).AddHours(changeHour), 1, day);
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
