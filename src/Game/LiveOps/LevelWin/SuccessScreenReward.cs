namespace Core.LiveOps;

/// <summary>The coins that a win brings every few levels, once all kinds of toys have been introduced.</summary>
/// <param name="LastUnlockLevel">-1 if nothing is ever introduced.</param>
public sealed record SuccessScreenReward(int Interval, long Amount, int LastUnlockLevel)
{
    /// <param name="currentLevel">The player's level after the win.</param>
    public long RewardAt(int currentLevel) =>
        LastUnlockLevel >= 0 && LastUnlockLevel < currentLevel && (currentLevel - LastUnlockLevel) % Math.Max(1, Interval) == 0
            ? Amount : 0;
}
