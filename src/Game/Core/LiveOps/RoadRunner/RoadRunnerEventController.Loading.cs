namespace Core.LiveOps.RoadRunner;

/// <summary>The shipped revisions of the ladder, and repairs of runs that older versions saved.</summary>
public sealed partial class RoadRunnerEventController
{
    /// <summary>A saved run names its revision by its place in this list, so entries are only ever added at the end.</summary>
    [Authored] List<RoadRunnerConfig?> m_configs = [];

    /// <summary>Also the content version that it reports; those of remote documents are numbered above it.</summary>
    [Authored] int m_currentConfigVersion;

    protected override void OnStateLoaded()
    {
        RoadRunnerSettings.SetBackup(GetConfigForVersion(m_currentConfigVersion), m_currentConfigVersion);
        (Unseen, ResultsClaimPending, m_finishedNotifiedFor, m_lastSeenWins) = (new RoadRunnerUnseen(), false, null, null);
        if (!HasEvent) return;

        // A ladder without steps could never be climbed, and would lock the event.
        State.Steps = State.Steps is { Count: > 0 } steps ? RoadRunnerSettings.CopySteps(steps) : null;
        if (State.Steps == null)
        {
            var legacy = GetConfigForVersion(State.ConfigVersion);
            if (RoadRunnerSettings.BackfillLegacyLadder(State, legacy != null ? legacy.Document : null)) Save();
        }

        BackfillAnalyticsState();
    }

    RoadRunnerConfig? GetConfigForVersion(int version)
    {
        if (m_configs.Count == 0) return null;
        int nearest = Math.Clamp(version, 0, m_configs.Count - 1);
        if (nearest != version || m_configs[nearest] == null)
        {
            Log.Warning($"{LogTag} No config wired at version {version} (list has {m_configs.Count}); "
                + "falling back to the nearest older entry.");
        }

        return m_configs.Take(nearest + 1).LastOrDefault(static config => config != null);
    }

    void BackfillAnalyticsState()
    {
        bool lacksIds = State.ClaimableSteps.Exists(index => string.IsNullOrEmpty(State.StepGrantIds.GetValueOrDefault(index)));
        bool isUnreported = !State.AnalyticsStartSent;
        if (!lacksIds && !isUnreported) return;
        foreach (int index in State.ClaimableSteps) EnsureStepGrantId(index);
        State.AnalyticsStartSent = true;
        Save();
        if (isUnreported) SendStartAndJoin(isMigrated: true);
    }
}
