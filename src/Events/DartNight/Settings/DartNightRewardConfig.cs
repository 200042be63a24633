namespace Core.LiveOps.DartNight;

/// <summary>Authored tables, between the remote document and the defaults. Without ranks, no rank wins anything.</summary>
public sealed class DartNightRewardConfig : DataAsset
{
    [Authored] List<RewardStepSnapshot> m_steps = [];
    [Authored] List<RankRewardSnapshot> m_rankRewards = [];
    [Authored] List<int> m_multipliers = [];
    [Authored] int m_contentVersion = 1;
    [Authored] int? m_durationMinutes;

    public DartNightBundleDto Document => field ??= new()
    {
        ContentVersion = Math.Max(1, m_contentVersion),
        DurationMinutes = m_durationMinutes,
        Steps = m_steps.Count > 0
            ? [.. m_steps.Select(static s => new DartNightStepDto(s.TargetScore, LiveOpsRewardDtos.From(s.Rewards)))] : null,
        RankRewards = [.. m_rankRewards.Select(static rank => new DartNightRankRewardDto(LiveOpsRewardDtos.From(rank.Rewards)))],
        Multipliers = m_multipliers.Count > 0 ? [.. m_multipliers] : null,
    };
}
