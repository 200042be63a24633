namespace Core.LiveOps.RoadRunner;

/// <summary>The ladder as it ships; a remote document overrides it member by member.</summary>
public sealed class RoadRunnerConfig : DataAsset
{
    [Authored] List<RoadRunnerStepSnapshot> m_steps = [];
    [Authored] int? m_eventDurationMinutes, m_startingLevel;

    /// <summary>Analytics tells it from the remote documents by this; theirs begin at 1.</summary>
    [Authored] public int Version { get; private set; }

    public RoadRunnerBundleDto Document => field ??= new(Version, m_startingLevel, m_eventDurationMinutes,
        [.. m_steps.Select(static step => new RoadRunnerStepDto(step.RequiredWinStreak, step.Chest, LiveOpsRewardDtos.From(step.Rewards)))]);
}
