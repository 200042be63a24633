using Core.Gameplay;
using Core.Shop.Data;
using Engine.Drawing;

namespace Core.LiveOps.DailyTask;

/// <summary>An authored week. Such weeks are played while the remote document brings none.</summary>
public sealed class DailyTaskRewardConfig : DataAsset
{
    [Authored] List<StageEntry> m_stages = [];
    [Authored] List<LightningThresholdReward> m_lightningThresholdRewards = [];
    [Authored] int m_lightningBarMax = DailyTaskSettings.DefaultLightningBarMax;
    [Authored] DailyTaskTheme m_theme;
    [Authored] int m_contentVersion = 1;

    public bool HasStages => m_stages.Count > 0;

    public int ContentVersion => Math.Max(1, m_contentVersion);

    public int LightningBarMax => Math.Max(1, m_lightningBarMax);

    public IReadOnlyList<LightningThresholdReward> LightningThresholdRewards => m_lightningThresholdRewards;

    /// <summary>With no other week.</summary>
    public DailyTaskBundleDto Document => field ??= BuildLocalDocument([this], null, CollectThresholdIcons([this]));

    /// <summary>In the order of their first appearance, which is how documents number them.</summary>
    public static List<Sprite> CollectThresholdIcons(IEnumerable<DailyTaskRewardConfig> assets) =>
        [.. assets.SelectMany(static asset => asset.m_lightningThresholdRewards)
            .Select(static milestone => milestone.Icon).OfType<Sprite>().Distinct()];

    public static DailyTaskBundleDto BuildLocalDocument(
        IReadOnlyList<DailyTaskRewardConfig> rotation, DailyTaskRewardConfig? legacyBackup, List<Sprite> iconPalette)
    {
        var assets = rotation.Count == 0 && legacyBackup != null ? [legacyBackup] : rotation;
        if (assets.Count == 0) return new DailyTaskBundleDto();
        return new DailyTaskBundleDto
        {
            Weeks = [.. assets.Select(asset => asset.BuildWeek(iconPalette))],
            ContentVersion = assets.Max(static asset => asset.ContentVersion),
        };
    }

    public DailyTaskWeekDto BuildWeek(List<Sprite> iconPalette) => new()
    {
        Theme = (int)m_theme,
        LightningBarMax = LightningBarMax,
        Stages = HasStages ? [.. m_stages.Select(static stage => stage.ToDto())] : null,
        LightningThresholds =
        [
            .. m_lightningThresholdRewards.Select(milestone => new DailyTaskThresholdDto
            {
                Threshold = milestone.Threshold,
                Icon = milestone.Icon != null && iconPalette.IndexOf(milestone.Icon) is >= 0 and var index ? index : null,
                Rewards = [.. LiveOpsRewardDtos.From(milestone.Rewards)],
            }),
        ],
    };

    public class TaskSpec
    {
        [Authored] DailyTaskCounterKind m_kind;
        [Authored] LevelDifficulty m_difficultySubtype = LevelDifficulty.Hard;
        [Authored] ObstacleType m_obstacleSubtype = ObstacleType.Box;
        [Authored] int m_target = 1;

        /// <summary>The first is always lightning.</summary>
        [Authored] List<ShopReward> m_rewards = [new() { Type = GameResourceType.Lightning, Amount = 10 }];

        public T ToDto<T>() where T : DailyTaskTaskSpecDto, new() => new()
        {
            Kind = (int)m_kind,
            Difficulty = DailyTaskSettings.NeedsDifficulty(m_kind) ? (int)m_difficultySubtype : null,
            Obstacle = DailyTaskSettings.NeedsObstacle(m_kind) ? (int)m_obstacleSubtype : null,
            Target = m_target,
            Rewards = [.. LiveOpsRewardDtos.From(m_rewards)],
        };
    }

    public sealed class TaskEntry : TaskSpec
    {
        [Authored] bool m_splitBySegment;
        [Authored] TaskSpec m_forIaa = new(), m_forIap = new();

        public DailyTaskTaskDto ToTask() => m_splitBySegment
            ? new() { ForIaa = m_forIaa.ToDto<DailyTaskTaskSpecDto>(), ForIap = m_forIap.ToDto<DailyTaskTaskSpecDto>() }
            : ToDto<DailyTaskTaskDto>();
    }

    public sealed class StageEntry
    {
        [Authored] List<TaskEntry> m_tasks = [];

        public DailyTaskStageDto ToDto() => new() { Tasks = [.. m_tasks.Select(static task => task.ToTask())] };
    }
}
