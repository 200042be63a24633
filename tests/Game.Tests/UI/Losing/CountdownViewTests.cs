using Core.LiveOps;
using Engine.Languages;
using Engine.Loop;
using Engine.UI;

namespace Game.Tests.UI;

public sealed class CountdownViewTests : GameTest
{
    readonly Text m_label;
    readonly CountdownView m_view;

    public CountdownViewTests()
    {
        m_label = new SceneObject("Countdown").Add<Text>();
        m_view = m_label.Owner.Add<CountdownView>();
    }

    [Theory]
    [InlineData("2.03:10:00", "2d 3h", "2d 3h")]
    [InlineData("2.00:10:00", "2d", "2d")]
    [InlineData("03:00:00", "3:00:01", "3h")]
    [InlineData("00:59:59.4", "1:00:00", "1h")]
    [InlineData("00:14:58.2", "14:59", "14m 59s")]
    [InlineData("00:00:00.5", "00:01", "1s")]
    public void The_time_left_reads_as_a_clock_or_in_two_units(string left, string clock, string twoUnits)
    {
        m_view.SetEndDate(Time.UtcNow.UtcDateTime + TimeSpan.Parse(left));
        Assert.Equal(clock, m_label.Value);
        m_view.SetTwoUnits(true);
        Assert.Equal(twoUnits, m_label.Value);
    }

    [Theory]
    [InlineData("2.03:10:00", "2g 3sa")]
    [InlineData("00:14:58.2", "14dk 59sn")]
    public void The_units_follow_a_change_of_language_at_once(string left, string turkish)
    {
        m_view.SetTwoUnits(true);
        m_view.SetEndDate(Time.UtcNow.UtcDateTime + TimeSpan.Parse(left));
        Localization.Select(Localization.FindLocale("tr")!);
        m_view.OnUpdate();
        Assert.Equal(turkish, m_label.Value);
    }

    [Theory]
    [InlineData(5, 1)]
    [InlineData(-5, 0)]
    public void The_owner_hears_once_of_an_end_that_was_still_to_come(int seconds, int expectedCalls)
    {
        int calls = 0;
        m_view.OnCountdownFinished = () => calls++;
        m_view.SetEndDate(Time.UtcNow.UtcDateTime.AddSeconds(seconds));
        Pass(TimeSpan.FromSeconds(6));
        RunFrames(2);
        Assert.Equal((expectedCalls, false), (calls, m_label.Enabled));
    }
}
