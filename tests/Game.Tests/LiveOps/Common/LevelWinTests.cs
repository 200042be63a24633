using Core.LiveOps;

namespace Game.Tests.LiveOps;

public sealed class LevelWinTests : GameTest
{
    [Fact]
    public void Events_hear_of_a_win_in_their_order_even_if_one_throws()
    {
        var heard = new List<LevelWinStep>();
        foreach (var step in Enum.GetValues<LevelWinStep>().Reverse()) LevelWinLiveOps.Join(step, (_, _) => heard.Add(step));
        LevelWinLiveOps.Join(LevelWinStep.RoadRunner, static (_, _) => throw new InvalidOperationException("broken"));
        Config.Set("consecutive_fails", 3, ConfigFlags.Synced);
        WinLevel(7, LevelDifficulty.Hard, isFirstTry: true);

        Assert.Equal(Enum.GetValues<LevelWinStep>()[1..], heard);
        Assert.Equal((0, 1), (Config.Get("consecutive_fails", -1), TakeProblems().Length));
    }

    [Theory]
    [InlineData(100, true, 100, 1)]
    [InlineData(75, false, 0, 0)]
    [InlineData(350, false, 0, 0)]
    public void Milestones_are_noted_and_wins_in_a_row_count_once_the_ladder_is_open(int level, bool isOpen, int milestone, int row)
    {
        var wins = Variable.Get<IntVariable>("Int_ConsecutiveWinCount");
        LevelWinLiveOps.RoadRunnerUnlocked = () => isOpen;
        WinLevel(level);

        Assert.Equal((milestone, row), (Config.Get("notif_milestone_pending", 0), wins.Value));
    }
}
