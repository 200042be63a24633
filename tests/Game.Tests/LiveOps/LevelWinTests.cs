using Core.Gameplay;
using Core.LiveOps;

namespace Game.Tests.LiveOps;

public sealed class LevelWinTests : GameTest
{
    [Fact]
    public void Everybody_hears_of_a_level_even_if_one_throws()
    {
        var heard = new List<string>();
        foreach (int number in new[] { 1, 2, 3 }) LevelListeners.Add(new Listener(number, heard));
        Config.Set("consecutive_fails", 3, ConfigFlags.Synced);
        WinLevel(7, LevelDifficulty.Hard, isFirstTry: true);
        LevelListeners.Tell(static listener => listener.OnLevelLost(FailCause.Quit));

        Assert.Equal(["1 won 7", "3 won 7", "1 lost", "2 lost", "3 lost"], heard);
        Assert.Equal((0, 1), (Config.Get("consecutive_fails", -1), TakeProblems().Length));
    }

    [Theory]
    [InlineData(100, 100)]
    [InlineData(75, 0)]
    [InlineData(350, 0)]
    public void Milestones_are_noted(int level, int milestone)
    {
        WinLevel(level);
        Assert.Equal(milestone, Config.Get("notif_milestone_pending", 0));
    }

    sealed class Listener(int number, List<string> heard) : ILevelListener
    {
        public void OnLevelWon(LevelWin win)
        {
            if (number == 2) throw new InvalidOperationException("broken");
            heard.Add($"{number} won {win.Level}");
        }

        public void OnLevelLost(FailCause cause) => heard.Add($"{number} lost");
    }
}
