using Core.Gameplay;

namespace Game.Tests.UI;

public sealed class WinStreakAnimatorTests : HubTest
{
    [Fact]
    public void Two_starts_in_a_row_bring_the_balls_once_and_the_badge_goes()
    {
        Hub.StartLevel(isFromLevel: false, showLoadingScreen: false);
        RunSeconds(1);
        int before = LevelController.Instance!.MovesRemaining;
        var animator = Hub.WinStreakAnimator!;
        animator.DebugPlay();
        RunSeconds(0.1);
        animator.DebugPlay();
        RunSeconds(3);
        Assert.Equal(before + 3, LevelController.Instance.MovesRemaining);
        Assert.False(animator.Owner.Find("m_rewardObject")!.ActiveSelf);
    }
}
