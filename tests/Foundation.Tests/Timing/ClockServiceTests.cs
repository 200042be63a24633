using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class ClockServiceTests : RuntimeTest
{
    ClockService m_service = Start<ClockService>();

    [Fact]
    public void Clocks_go_only_while_somebody_plays()
    {
        m_service.StartClock("level", isPersistent: false);
        Pass(3);
        m_service.OnFocus(true);
        Pass(10);
        m_service.PauseClock("level");
        Pass(2);
        m_service.ResumeClock("level");
        m_service.OnFocus(false);
        Pass(5);
        Assert.Equal(10_000, m_service.StopClock("level"));
        Assert.Throws<InvalidOperationException>(() => m_service.GetElapsedTime("level"));
    }

    [Fact]
    public void Persistent_clocks_go_on_after_the_program_was_killed_whatever_the_time_of_day_says()
    {
        m_service.OnFocus(true);
        m_service.StartClock("a", isPersistent: true);
        m_service.StartClock("b", isPersistent: true);
        m_service.StartClock("lost", isPersistent: false);
        m_service.PauseClock("b");
        Pass(5);
        Kill();
        Clock.WallClockOffset = TimeSpan.FromDays(-400);
        m_service = Start<ClockService>();
        m_service.OnFocus(true);
        Pass(2);

        Assert.Equal(
            (7000, 0, false), (m_service.GetElapsedTime("a"), m_service.GetElapsedTime("b"), m_service.ClockExists("lost")));
        m_service.StopClock("a");
        Assert.Equal(("b%!%", false), (Config.Get("ClockManager_ClockNames", ""), Config.Exists("a")));
    }

    [Fact]
    public void A_clock_of_an_older_save_counts_the_time_away()
    {
        Config.Set("ClockManager_ClockNames", "away%!%broken%!%missing%!%");
        Config.Set(
            "away",
            """
            {"Name":"away","IsPaused":false,"IsPersistent":true,"IncludeOfflineTime":true,"StartTime":5,
              "AccumulatedTime":1000,"LastSavedTime":5}
            """);
        Config.Set("broken", "{");
        m_service.Reload();
        Assert.StartsWith("Clock broken can't be read", Assert.Single(TakeProblems()));
        Clock.Advance(TimeSpan.FromSeconds(60));
        m_service.OnFocus(true);
        Assert.Equal(61_000, m_service.GetElapsedTime("away"));
    }

    [Theory]
    [InlineData(5000, false, new long[] { 5000 })]
    [InlineData(3000, true, new long[] { 3000, 6000, 9000 })]
    // no more than once a second
    [InlineData(500, true, new long[] { 1000, 2000, 3000, 4000, 5000, 6000, 7000, 8000, 9000, 10000 })]
    public void Subscribers_hear_when_their_time_is_reached(long duration, bool repeat, long[] expected)
    {
        var calls = new List<long>();
        m_service.OnFocus(true);
        m_service.Subscribe("level", duration, (_, time) => calls.Add(time), repeat);
        m_service.StartClock("level", isPersistent: false);
        Pass(10);
        Assert.Equal(expected, calls);
    }

    [Fact]
    public void Subscribers_may_leave_in_the_middle_of_a_call()
    {
        var calls = new List<string>();
        int self = 0, other = 0;
        m_service.OnFocus(true);
        self = m_service.Subscribe("level", 1000, (_, _) => Leave("self", self), repeat: true);
        m_service.Subscribe("level", 1000, (_, _) => Leave("next", other));
        other = m_service.Subscribe("level", 1000, (_, _) => calls.Add("left"));
        m_service.StartClock("level", isPersistent: false);
        Pass(3);
        Assert.Equal(["self", "next"], calls);

        void Leave(string name, int token)
        {
            calls.Add(name);
            m_service.Unsubscribe("level", token);
        }
    }

    [Fact]
    public void A_clock_that_was_stopped_in_a_call_is_gone_at_once()
    {
        m_service.OnFocus(true);
        m_service.StartClock("level", isPersistent: false);
        m_service.StartClock("stage", isPersistent: true);
        m_service.Subscribe("level", 1000, (_, _) => m_service.StopClock("stage"));
        m_service.Subscribe("stage", 1000, static (_, _) => Assert.Fail("called"));
        Pass(2);
        Assert.Equal("", Config.Get("stage", ""));
    }

    /// <summary>A little more than the seconds, so that the last one is full.</summary>
    void Pass(int seconds)
    {
        for (int i = 0; i <= seconds * 60; i++)
        {
            Play(1 / 60f);
            m_service.OnUpdate();
        }
    }

    /// <summary>Only what the last flush wrote survives.</summary>
    void Kill()
    {
        GlobalSave.SaveToDisk();
        Restart();
    }
}
