/*
 * Starts a level in the hub and plays the win streak reward twice, the second time while the first
 * is still running. The extra moves must arrive once and the reward object must end up inactive.
 */
using Core.Gameplay;
using Core.LiveOps.WinStreak;
using Core.UI;
using Engine.Content;
using Game.Tests.UI;

namespace Toolbox.Tests.UI;

public sealed class WinStreakTests : HubTest
{
    [Fact]
    public void Two_starts_in_a_row_bring_the_balls_once_and_the_badge_goes()
    {
        ContentFiles.AddFolder(Path.Combine(ShippedContent.Folder, "..", "tests", "Toolbox.Tests", "Scenes"));
        Hub.StartLevel(isFromLevel: false, showLoadingScreen: false);
        RunSeconds(1);
        int before = LevelController.Instance!.MovesRemaining;
        var reward = DataAsset.Create<WinStreakService>().RewardUI;
        reward.Show();
        var animator = reward.Get<WinStreakAnimator>()!;
        animator.DebugPlay();
        RunSeconds(0.1);
        // Only 0.1 seconds have passed, so this interrupts the first run; if both paid out, the
        // count would rise by 6 instead of 3.
        animator.DebugPlay();
        RunSeconds(3);
        Assert.Equal(before + 3, LevelController.Instance.MovesRemaining);
        Assert.False(animator.Owner.Find("m_rewardObject")!.ActiveSelf);
    }
}
