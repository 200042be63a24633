using Core.LiveOps;
using Core.LiveOps.RoadRunner;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class RoadRunnerSuccessProgressTests : HubTest
{
    /// <summary>A run that has ended during the level still takes its win, but no other.</summary>
    [Theory]
    [InlineData(0, true)]
    [InlineData(8, false)]
    public void It_asks_for_one_more_win_only_while_that_counts(int daysLater, bool asks)
    {
        CurrentLevel.Value = 120;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        LevelWinLiveOps.DebugApplyBatchWins(4, firstTry: true, out _, out _, out _);
        var run = RoadRunnerEventController.Instance;
        run.Unseen.CompletedStep = null;
        Assert.Equal(new(1, 2), run.Progress);
        MoveClock(TimeSpan.FromDays(daysLater));
        Hub.LevelSuccessUI.Show();
        RunSeconds(2);
        var view = Hub.LevelSuccessUI.Existing!.GetBelow<RoadRunnerSuccessProgress>()!;
        Assert.Equal(asks, view.Owner.Find("m_panel/m_lastLevel")!.ActiveSelf);
    }
}
