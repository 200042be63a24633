using Core.Economy;

namespace Core.LiveOps.PowerPlay;

/// <summary>The part of the settings that a session keeps for its whole life.</summary>
public sealed class PowerPlayRaceContent
{
    public int ContentVersion { get; init; }
    public int NormalWinPoints { get; init; }
    public int HardWinPoints { get; init; }
    public int SuperHardWinPoints { get; init; }

    /// <summary>From rank 1 down.</summary>
    public IReadOnlyList<PowerPlayRankRewardSnapshot?> RankRewards { get; init; } = [];

    public int PointsForDifficulty(LevelDifficulty difficulty) => difficulty switch
    {
        LevelDifficulty.Hard => HardWinPoints,
        LevelDifficulty.SuperHard => SuperHardWinPoints,
        _ => NormalWinPoints,
    };

    public List<Reward> GetRankReward(int rank) => Reward.ToRewards(RankRewards.ElementAtOrDefault(rank - 1)?.Rewards);
}
