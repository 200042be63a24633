/*
 * Computes a level's reward, either from the configured amount for its difficulty or, in the
 * experiment, as a multiple of the Normal amount.
 */
using Core.Gameplay;

/// <summary>An experiment: harder levels pay a multiple of what normal ones do.</summary>
public static class LevelRewardMultiplierFeature
{
    /// <summary>Without a configuration.</summary>
    const int DefaultReward = 15;

    public static bool Enabled => Config.Get("ab_levelreward_multiplier_enabled", false);

    public static int GetMultiplier(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.Hard => 3,
        LevelDifficulty.SuperHard => 5,
        _ => 1,
    };

    public static int GetReward(LevelRewardConfig? config, LevelDifficulty difficulty)
    {
        if (!Enabled) return config != null ? config.GetReward(difficulty) : DefaultReward;
        // The configured Hard and SuperHard amounts are ignored here. Without a config, Hard pays
        // 3 * 15 = 45.
        return GetMultiplier(difficulty) * (config != null ? config.GetReward(LevelDifficulty.Normal) : DefaultReward);
    }
}
