using Foundation.Timing;

namespace Foundation.Tests.Timing;

public sealed class CountdownServiceTests : RuntimeTest
{
    const long Minute = 60_000;

    CountdownService m_service = Start<CountdownService>();

    [Fact]
    public void A_countdown_runs_out_once_and_a_paused_one_stands_still()
    {
        m_service.StartCountdown("boost", 10 * Minute, isPersistent: false);
        Pass(4);
        m_service.PauseCountdown("boost");
        Pass(60);
        m_service.PauseCountdown("boost");
        Assert.Equal(6 * Minute, m_service.GetRemainingTime("boost"));
        m_service.ResumeCountdown("boost");
        m_service.AddOrCreateCountdown("boost", Minute, isPersistent: false);
        Pass(5);
        Assert.Equal((true, 2 * Minute), (m_service.TryGetRemainingTime("boost", out long remaining), remaining));
        Pass(3);
        Assert.Equal((false, 0), (m_service.CountdownExists("boost"), m_service.GetRemainingTime("boost")));

        m_service.AddOrCreateCountdown("boost", Minute, isPersistent: false);
        Assert.Equal(Minute, m_service.StopCountdown("boost"));
        Assert.Equal(0, m_service.StopCountdown("boost"));
        Assert.Equal("CountdownService.GetRemainingTime: No countdown found for boost",
            Assert.Throws<InvalidOperationException>(() => m_service.GetRemainingTime("boost")).Message);
    }

    [Fact]
    public void A_repeating_countdown_counts_the_periods_that_passed_also_while_the_game_was_closed()
    {
        m_service.StartRepeatingCountdown("lives", 30 * Minute, isPersistent: true);
        m_service.StartCountdown("session", 30 * Minute, isPersistent: false);
        Kill();
        Pass(65);
        m_service = Start<CountdownService>();
        Assert.Equal((2, 25 * Minute), (m_service.GetRepeatCount("lives"), m_service.GetRemainingTimeRepeating("lives")));
        Assert.False(m_service.CountdownExistsRepeating("session"));

        m_service.ResetRepeatCount("lives");
        Kill();
        m_service = Start<CountdownService>();
        Assert.Equal((0, 25 * Minute), (m_service.GetRepeatCount("lives"), m_service.GetRemainingTimeRepeating("lives")));
    }

    [Theory]
    [InlineData(-10)]
    [InlineData(-60 * 24 * 400)]
    public void A_clock_that_is_set_back_changes_nothing_also_over_a_restart(int minutes)
    {
        m_service.StartCountdown("offer", 30 * Minute, isPersistent: true);
        m_service.StartRepeatingCountdown("lives", 30 * Minute, isPersistent: true);
        Pass(10);
        Assert.Equal(20 * Minute, m_service.GetRemainingTime("offer"));
        Clock.WallClockOffset = TimeSpan.FromMinutes(minutes);
        Assert.Equal(20 * Minute, m_service.GetRemainingTime("offer"));
        for (int start = 1; start <= 2; start++)
        {
            m_service.AddTimeToCountdown("offer", 0); // each save tells the time
            Kill();
            Pass(5);
            m_service = Start<CountdownService>();
            Assert.Equal((20 - 5 * start) * Minute, m_service.GetRemainingTime("offer"));
        }

        Clock.WallClockOffset = TimeSpan.Zero;
        Assert.Equal((10 * Minute, 0), (m_service.GetRemainingTimeRepeating("lives"), m_service.GetRepeatCount("lives")));
    }

    [Fact]
    public void Saved_countdowns_are_known_before_anybody_can_start_one()
    {
        m_service.StartCountdown("a", Minute, isPersistent: true);
        Config.Set("active_countdown_keys", "a%%damaged%");
        Config.Set("countdown_v2_damaged", "[]");
        Kill();
        m_service = Start<CountdownService>();
        Assert.Contains("Failed to deserialize countdown data for damaged", Assert.Single(TakeProblems()));
        m_service.StartCountdown("b", Minute, isPersistent: true);
        Assert.Equal("a%b%", Config.Get("active_countdown_keys", ""));
    }

    [Fact]
    public void Countdowns_of_the_oldest_saves_go_on()
    {
        var clocks = Start<ClockService>();
        clocks.StartClock("lives", isPersistent: true);
        Config.Set("Countdown_lives", 5 * Minute);
        Config.Set("Countdown_odd", "soon");
        Pass(2);
        m_service.Reload();
        Assert.Equal((3 * Minute, false), (m_service.GetRemainingTime("lives"), clocks.ClockExists("lives")));
        Assert.Equal((false, true), (Config.Exists("Countdown_lives"), Config.Exists("Countdown_odd")));
        Kill();
        Assert.Equal(3 * Minute, Start<CountdownService>().GetRemainingTime("lives"));
    }

    void Pass(int minutes) => Clock.Advance(TimeSpan.FromMinutes(minutes));

    void Kill()
    {
        GlobalSave.SaveToDisk();
        Restart();
    }
}
