using Core.LiveOps;
using Core.LiveOps.PowerPlay;
using Engine.UI;
using Game.Tests.UI;

namespace Game.Tests.LiveOps;

public sealed class PowerPlayStartSequenceTests : HubTest
{
    [Fact]
    public void A_race_lost_on_another_day_opens_no_board_but_the_next_invitation_which_tells_the_place()
    {
        CurrentLevel.Value = 60;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        var race = PowerPlayEventController.Instance;
        race.StartSession(PowerPlayEventController.JoinSurfaceStartPopup);
        MoveClock(TimeSpan.FromDays(1));
        RunSeconds(0.1);
        Assert.True(race.HasEmptyResult);

        MainSequenceService.Instance.AdvancePhase();
        Assert.Equal((false, true), (race.NeedsResolve, race.NeedsStartPopup));
        Hub.PowerPlayStartPopupUI.Show();
        var place = Hub.PowerPlayStartPopupUI.Existing!.FindBelow("m_sessionsWonText")!.Get<Text>()!;
        Assert.Contains($"{race.ResolveRank}", place.Value);
    }
}
