namespace Core.UI;

/// <summary>Shows what a row of wins earns. There is nothing to show yet.</summary>
public sealed class WinStreakAnimator : Component
{
    public Promise GiveMoveRewardWithAnim() => Promise.Resolved();
}
