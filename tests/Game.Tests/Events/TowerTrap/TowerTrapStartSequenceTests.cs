using Core.LiveOps;
using Core.LiveOps.TowerTrap;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class TowerTrapStartSequenceTests : HubTest
{
    [Theory]
    [InlineData(10, true)]
    [InlineData(2, false)]
    public void Nobody_is_invited_to_three_wins_that_the_day_has_no_time_for(int minutesLeft, bool invites)
    {
        CurrentLevel.Value = 80;
        MainSequenceService.Instance.ExitInitialPhase();
        RunSeconds(0.1);
        var tower = TowerTrapEventController.Instance;
        MoveClock(TimeSpan.FromMilliseconds(tower.RemainingMs) - TimeSpan.FromMinutes(minutesLeft));
        RunSeconds(0.1);
        var invitation = MainSequenceService.Instance.Flows.Select(static flow => flow.Attached).OfType<TowerTrapStartSequence>().Single();
        Assert.Equal((true, 3, invites), (tower.CanJoin, tower.RequiredWins, invitation.CanExecuteSequence()));
    }
}
