using Core.LiveOps.WelcomeBack;
using Game.Tests.UI;

namespace Game.Tests.Events;

public sealed class WelcomeBackTests : HubTest
{
    [Theory]
    [InlineData(6.9, 0, 0)]
    [InlineData(7, 0, 2000)]
    [InlineData(29, 8, 5000)]    // a shorter absence takes nothing away
    [InlineData(7, 45, 10000)]
    public void The_longest_absence_is_paid_once(double firstDays, double secondDays, int coins)
    {
        int before = Variable.Get<IntVariable>("Int_Coin").Value;
        QuitAndStart(TimeSpan.FromDays(firstDays));
        QuitAndStart(TimeSpan.FromDays(secondDays));
        var rewards = WelcomeBackService.Instance.GetPendingRewards();
        WelcomeBackService.Instance.ClaimPendingReward(rewards);
        KillAndStart();
        WelcomeBackService.Instance.ClaimPendingReward(rewards);
        Assert.Equal(before + coins, Variable.Get<IntVariable>("Int_Coin").Value);
    }
}
