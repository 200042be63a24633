using Core.Stats;

namespace Game.Tests.Stats;

public sealed class StatsServiceTests : GameTest
{
    static StatsService Stats => StatsService.Instance;

    [Fact]
    public void Attempts_streaks_and_fails_are_counted_through_restarts()
    {
        Win(1);
        Win(2);
        Assert.Equal((2, 2, 2, 0, 0), Counts());

        Stats.BeginLevel(3);
        Stats.OnLevelFailed();
        Stats.BeginLevel(3);
        Stats.OnLevelQuit();
        Assert.Equal((0, 2, 2, 1, 1), Counts());

        QuitAndStart();
        Stats.BeginLevel(3);
        Assert.Equal(3, Stats.AttemptNumber);
        Stats.OnLevelWon();
        Assert.Equal((1, 2, 2, 0, 1), Counts());
    }

    static void Win(int level)
    {
        Stats.BeginLevel(level);
        Stats.OnLevelWon();
    }

    static (int Streak, int Longest, int AtFirstTry, int FailsAtLevel, int Fails) Counts() =>
        (Stats.RawWinStreak, Read("longest_win_streak"), Read("first_try_win_count"), Read("current_level_fail_count"),
            Read("fail_count"));

    static int Read(string name) => Variable.Get<IntVariable>(name).Value;
}
