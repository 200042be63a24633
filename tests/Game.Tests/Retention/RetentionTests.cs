using DorvoBrumo.Retention;
using Engine.Loop;

namespace Game.Tests.Retention;

public sealed class RetentionTests : GameTest
{
    static RetentionAnalyticsService Retention => RetentionAnalyticsService.Instance;

    [Fact]
    public void Sessions_are_counted_and_remembered_with_about_their_length()
    {
        Assert.Equal((1, true), (Retention.SessionCount, Retention.IsFirstOpen));
        RunFrames(62, 1);
        Pass(TimeSpan.FromSeconds(62));
        QuitAndStart(TimeSpan.FromHours(25));
        Assert.Equal((2, false, 1, 25 * 60),
            (Retention.SessionCount, Retention.IsFirstOpen, Retention.InstallDays, Retention.GetSessionDeltaMinutes()));
        Assert.Equal([75, 15], Retention.GetSessionHistory().Select(static session => (int)session["durationSec"]));
    }

    [Fact]
    public void A_window_that_is_left_open_behind_others_is_not_played()
    {
        RunFrames(62, 1);
        App.SetFocus(false);
        for (int i = 0; i < 100; i++)
        {
            MoveClock(TimeSpan.FromMinutes(1));
            RunFrames(1, 60);
        }

        App.SetFocus(true);
        RunFrames(1);
        TalvenAnalyticsDefaultEvents.OnAnalyticsSessionReset();
        Assert.Equal(100, Retention.GetSessionDeltaMinutes(), 2.0);
        Assert.Equal(62, (int)Retention.GetSessionHistory()[0]["durationSec"]);
    }

    [Fact]
    public void A_start_with_a_slow_clock_does_not_wipe_the_age_of_the_install()
    {
        QuitAndStart(TimeSpan.FromDays(-10));
        Assert.Equal(0, Retention.InstallDays);
        QuitAndStart(TimeSpan.FromDays(13));
        Assert.Equal(3, Retention.InstallDays);
    }

    [Fact]
    public void A_marker_is_sent_once_also_after_a_restart()
    {
        Assert.Equal(["level4_completed {}", "level10_completed {}"], Reach(5, 11, 12, 11));
        QuitAndStart();
        Assert.Empty(Reach(12, 11));

        static string[] Reach(params int[] levels)
        {
            SentEvents.Take();
            foreach (int level in levels) Variable.Get<IntVariable>("Int_CurrentLevel").Value = level;
            return [.. SentEvents.Take().Where(static sent => sent.StartsWith("level", StringComparison.Ordinal))];
        }
    }
}
