using Core.UI;

namespace Game.Tests.UI;

public sealed class RewardMultiplierAnimatorTests : CanvasTest
{
    [Theory]
    [InlineData(3, 0.7, "50", true)]
    [InlineData(3, 4, "150", false)]
    [InlineData(1, 0, "50", false)]
    public void The_amount_is_multiplied_when_the_badge_lands(int multiplier, double seconds, string amount, bool showsBadge)
    {
        var animator = Place<RewardMultiplierAnimator>("features/level-success/Reward");
        animator.Play(50, multiplier);
        RunSeconds(seconds);
        Assert.Equal((amount, showsBadge), (TextOf(animator, "m_rewardAmountText"), animator.Owner.Find("Badge")!.ActiveSelf));
    }

    [Fact]
    public void A_run_that_was_interrupted_touches_nothing_more()
    {
        var animator = Place<RewardMultiplierAnimator>("features/level-success/Reward");
        animator.Play(50, 2);
        RunSeconds(0.4);
        animator.Owner.SetActive(false);
        animator.Owner.SetActive(true);
        RunSeconds(3);
        Assert.Equal(("50", false), (TextOf(animator, "m_rewardAmountText"), animator.Owner.Find("Badge")!.ActiveSelf));
    }
}
