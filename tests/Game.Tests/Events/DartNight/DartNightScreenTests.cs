using Core.LiveOps;
using Core.LiveOps.DartNight;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class DartNightScreenTests : HubTest
{
    [Fact]
    public void Rivals_score_while_the_ranking_is_open()
    {
        CurrentLevel.Value = 55;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        DartNightService.Instance.Join("manual");
        Hub.DartNightUI.Show();
        RunSeconds(1);
        MoveClock(TimeSpan.FromMinutes(50));
        RunSeconds(0.1);

        int best = DartNightService.Instance.GetLeaderboard()[0].Score;
        Assert.True(best > 0);
        Assert.Contains(Scenes.FindComponents<Text>(), text => text.Value == $"{best}");
    }
}
