namespace Core.LiveOps.RoadRunner;

/// <summary>One revision of the ladder as it ships; a remote document overrides it member by member.</summary>
public sealed class RoadRunnerConfig : DataAsset
{
    [Authored] List<RoadRunnerStepSnapshot> m_steps = [];
    [Authored] int m_eventDurationMinutes = RoadRunnerSettings.DefaultDurationMinutes;
    [Authored] int m_startingLevel = RoadRunnerSettings.DefaultUnlockLevel;

    public bool HasSteps => m_steps.Count > 0;

    public RoadRunnerBundleDto Document => field ??= new()
    {
        UnlockLevel = Math.Max(1, m_startingLevel),
        DurationMinutes = Math.Max(1, m_eventDurationMinutes),
        Steps = !HasSteps ? null : m_steps.ConvertAll<RoadRunnerStepDto?>(static step =>
            new(step.RequiredWinStreak, step.Chest, LiveOpsRewardDtos.From(step.Rewards))),
    };

    public RoadRunnerBundleDto BuildBackupDocument(int contentVersion) =>
        Document with { ContentVersion = Math.Max(0, contentVersion) };
}
