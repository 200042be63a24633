using Core.LiveOps;
using Core.LiveOps.BrumoLeague;
using DorvoBrumo.Backend.Save;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class BrumoLeagueScreenTests : HubTest
{
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Arrows_show_what_has_changed_since_the_same_player_last_looked(bool isAnotherPlayer)
    {
        CurrentLevel.Value = 100;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        BrumoLeagueService.Instance.AcknowledgeIntro();
        Hub.BrumoLeagueUI.Show();
        RunSeconds(1);
        Hub.BrumoLeagueUI.CloseAtOnce();

        BrumoLeagueService.Instance.DebugAddPoints(1000);
        if (isAnotherPlayer)
        {
            foreach (var component in Scenes.FindComponents<IPlayerSaveReloadable>(includeInactive: true))
                component.OnPlayerSaveReset();
        }

        Hub.BrumoLeagueUI.Show();
        RunSeconds(0.1);
        Assert.Equal(!isAnotherPlayer, Scenes.FindComponents<Text>().Any(static text => text.Owner.Name == "m_trendText"));
    }
}
