using Engine.Loop;

namespace Engine.Tests.Loop;

public sealed class SteadyClockTests
{
    readonly ManualTimeProvider m_machine = new(Repeatable.Noon);
    readonly SteadyClock m_clock;

    public SteadyClockTests() => m_clock = new SteadyClock(m_machine);

    [Theory]
    [InlineData(-400)]
    [InlineData(400)]
    public void It_goes_on_while_the_machines_clock_is_wrong(int days)
    {
        m_machine.WallClockOffset = TimeSpan.FromDays(days);
        m_machine.Advance(TimeSpan.FromMinutes(1));
        Assert.Equal((Repeatable.Noon.AddMinutes(1), TimeSpan.FromDays(-days)), (m_clock.UtcNow, m_clock.Correction));
        m_machine.WallClockOffset = TimeSpan.Zero;
        Assert.Equal((Repeatable.Noon.AddMinutes(1), TimeSpan.Zero), (m_clock.UtcNow, m_clock.Correction));
    }

    [Fact]
    public void A_sleep_has_passed_and_gentle_corrections_are_followed()
    {
        m_machine.Sleep(TimeSpan.FromHours(8));
        Assert.Equal(Repeatable.Noon.AddHours(8), m_clock.UtcNow);
        for (int i = 1; i <= 100; i++)
        {
            m_machine.WallClockOffset = TimeSpan.FromMilliseconds(500 * i);
            m_machine.Advance(TimeSpan.FromHours(1));
            Assert.Equal(m_machine.GetUtcNow(), m_clock.UtcNow);
        }
    }

    [Fact]
    public void The_machine_tells_the_time_since_its_boot()
    {
        var first = SystemClock.Instance.SinceBoot;
        Assert.True(first > TimeSpan.Zero);
        Assert.InRange(SystemClock.Instance.SinceBoot - first, TimeSpan.Zero, TimeSpan.FromMinutes(3));
        Assert.True(SystemClock.Instance.IsSynchronized == null || OperatingSystem.IsLinux());
    }
}
