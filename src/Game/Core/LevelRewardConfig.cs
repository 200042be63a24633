/*
 * Maps a level's difficulty to its coins. A difficulty without a case of its own pays the normal
 * reward.
 */
namespace Core;

/// <summary>The coins for a won level.</summary>
public sealed class LevelRewardConfig : DataAsset
{
    [Authored] int m_normalReward = 25;
    [Authored] int m_hardReward = 50;
    [Authored] int m_superHardReward = 75;

    public int GetReward(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.SuperHard => m_superHardReward,
        LevelDifficulty.Hard => m_hardReward,
        _ => m_normalReward,
    };
}
