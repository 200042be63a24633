using Core.Gameplay;
using Core.LiveOps;

namespace Core;

/// <summary>The coins for a won level.</summary>
public sealed class LevelRewardConfig : DataAsset
{
    [Authored] int m_normalReward = 25;
    [Authored] int m_hardReward = 50;
    [Authored] int m_superHardReward = 75;

    /// <summary>While <see cref="LevelRewardMultiplierFeature"/> is on, a hard level pays so many times the normal reward.</summary>
    [Authored] int m_hardMultiplier = 3;

    [Authored] int m_superHardMultiplier = 5;

    /// <summary>Once all kinds of toys have been introduced, more coins follow each time this many levels have been won.</summary>
    [Authored] int m_postUnlockRewardInterval = 20;

    [Authored] long m_postUnlockRewardAmount = 100;
    [Authored] ObstacleTutorialConfig? m_tutorialConfig;

    public SuccessScreenReward PostUnlockReward =>
        new(m_postUnlockRewardInterval, m_postUnlockRewardAmount, m_tutorialConfig != null ? m_tutorialConfig.LastUnlockLevel : -1);

    public int GetReward(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.SuperHard => m_superHardReward,
        LevelDifficulty.Hard => m_hardReward,
        _ => m_normalReward,
    };

    public int GetMultiplier(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.SuperHard => m_superHardMultiplier,
        LevelDifficulty.Hard => m_hardMultiplier,
        _ => 1,
    };
}
