using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class TimedSchedulerTests : RuntimeTest
{
    readonly TimedScheduler m_scheduler = new();
    readonly List<string> m_calls = [];

    [Fact]
    public void Events_happen_in_the_order_of_their_times()
    {
        Schedule("a", 1000);
        Schedule("b", 1000);
        Schedule("early", 500);
        Schedule("late", 2000);
        var cancelled = Schedule("cancelled", 700);
        cancelled.Cancel();
        m_scheduler.Update(400);
        Assert.Empty(m_calls);
        m_scheduler.Update(1500);
        Assert.Equal(["early", "a", "b"], m_calls);
    }

    [Theory]
    [InlineData(100, 1060, 1, true)]
    [InlineData(20, 1050, 3, true)]      // makes up for what it missed
    [InlineData(10, 1060, 5, false)]     // but not for ever
    public void An_event_repeats_as_long_as_it_moves_its_time_on(int period, int now, int calls, bool goesOn)
    {
        var handle = Schedule("tick", 1000, period);
        m_scheduler.Update(now);
        Assert.Equal((calls, goesOn), (m_calls.Count, handle.IsActive));
    }

    [Fact]
    public void A_failing_event_is_dropped_and_the_next_one_happens()
    {
        var broken = m_scheduler.Schedule(default, 10, static (ref _, _) => throw new InvalidOperationException("oh"));
        Schedule("next", 20);
        m_scheduler.Update(30);
        m_scheduler.Update(40);
        Assert.Equal(["next"], m_calls);
        Assert.False(broken.IsActive);
        Assert.Equal("Exception in scheduled event <- oh", Assert.Single(TakeProblems()));
    }

    public override void Dispose()
    {
        var waiting = Schedule("never", long.MaxValue);
        m_scheduler.Dispose();
        Assert.False(waiting.IsActive);
        base.Dispose();
    }

    ScheduledEventHandle Schedule(string name, long time, int period = 0) =>
        m_scheduler.Schedule(new ContextParams(m_calls, name) { IntValue = period }, time, static (ref data, _) =>
        {
            ((List<string>)data.ContextParameters.Context1!).Add((string)data.ContextParameters.Context2!);
            data.ExecutesAt += data.ContextParameters.IntValue;
        });
}
