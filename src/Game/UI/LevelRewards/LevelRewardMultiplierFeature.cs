using Engine.Content;

/// <summary>Hard levels pay a multiple of what a normal one pays, and say so.</summary>
public static class LevelRewardMultiplierFeature
{
    const int RewardWithoutConfig = 15;

    public static bool Enabled => Config.Get("ab_levelreward_multiplier_enabled", false);

    public static int GetMultiplier(LevelDifficulty difficulty) =>
        Assets.Load<LevelRewardConfig>("LevelRewardConfig").GetMultiplier(difficulty);

    /// <summary>The coins of a won level.</summary>
    public static int GetReward(LevelRewardConfig? config, LevelDifficulty difficulty)
    {
        var paid = Enabled ? LevelDifficulty.Normal : difficulty;
        int reward = config != null ? config.GetReward(paid) : RewardWithoutConfig;
        return Enabled ? reward * GetMultiplier(difficulty) : reward;
    }
}
