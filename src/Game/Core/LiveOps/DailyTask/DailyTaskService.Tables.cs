using Engine.Drawing;

namespace Core.LiveOps.DailyTask;

/// <summary>The authored weeks, and the repair of a week that an older version has saved without its tables.</summary>
public sealed partial class DailyTaskService
{
    [Authored] List<DailyTaskRewardConfig> m_weeklyRotation = [];

    /// <summary>The tables of older versions, by version. New weeks use one only if there is no rotation.</summary>
    [Authored] List<DailyTaskRewardConfig> m_rewardConfigs = [];

    [Authored] int m_currentConfigVersion;

    public List<Sprite> ThresholdIconPalette =>
        field ??= DailyTaskRewardConfig.CollectThresholdIcons([.. m_weeklyRotation, .. m_rewardConfigs]);

    public DailyTaskBundleDto LocalDocument => field ??=
        DailyTaskRewardConfig.BuildLocalDocument(m_weeklyRotation, GetConfigForVersion(m_currentConfigVersion),
            ThresholdIconPalette);

    protected override void OnStateLoaded()
    {
        ClearTransientState();
        State.StagesSnapshot.RemoveAll(static stage => stage == null);
        State.LightningThresholdsSnapshot.RemoveAll(static milestone => milestone == null);
        if (!State.HasEvent) return;

        bool isChanged = BackfillSnapshot() | BackfillAnnouncedTasks() | BackfillGrantIds();
        bool isUnreported = !State.AnalyticsStartSent;
        State.AnalyticsStartSent = true;
        if (isChanged || isUnreported) Save();
        if (isUnreported) ReportStart(migrated: true);
    }

    DailyTaskRewardConfig? GetConfigForVersion(int version)
    {
        if (m_rewardConfigs.Count == 0) return null;
        int nearest = Math.Clamp(version, 0, m_rewardConfigs.Count - 1);
        if (nearest != version)
        {
            Log.Warning($"{LogTag} No reward config wired at version {version} (list has {m_rewardConfigs.Count}); "
                + "falling back to the nearest older entry.");
        }

        return m_rewardConfigs[nearest];
    }

    /// <summary>The authored week that is closest to the one on record, which may have come from a document.</summary>
    DailyTaskRewardConfig? CosmeticAssetForState()
    {
        if (State is { HasEvent: true, FromWeeklyRotation: false }) return GetConfigForVersion(State.ConfigVersion);
        if (m_weeklyRotation.Count == 0) return GetConfigForVersion(m_currentConfigVersion);
        int slot = State.HasEvent ? State.WeeklyRotationSlot : NextSlot;
        return m_weeklyRotation[slot >= 0 && slot < m_weeklyRotation.Count ? slot : 0];
    }

    Sprite? ResolveThresholdIcon(LightningThresholdSnapshot milestone, int ordinal)
    {
        if (milestone.IconIndex is >= 0 and int index && index < ThresholdIconPalette.Count) return ThresholdIconPalette[index];
        var asset = CosmeticAssetForState();
        var authored = asset != null ? asset.LightningThresholdRewards : [];
        var alike = authored.FirstOrDefault(other => other.Threshold == milestone.Threshold);
        return (alike ?? authored.ElementAtOrDefault(ordinal))?.Icon;
    }

    /// <returns>Whether anything was missing.</returns>
    bool BackfillSnapshot()
    {
        if (State is { HasSnapshot: true, ContentVersion: >= 1, LightningBarMaxSnapshot: >= 1 }) return false;
        var asset = CosmeticAssetForState();
        var (week, version) = asset != null ? (asset.BuildWeek(ThresholdIconPalette), asset.ContentVersion) : (null, 1);
        if (!State.HasSnapshot || State.ContentVersion < 1) State.ContentVersion = version;
        if (!State.HasSnapshot || State.LightningBarMaxSnapshot < 1)
            State.LightningBarMaxSnapshot = DailyTaskSettings.LightningBarMaxOf(week);
        if (!State.HasSnapshot) WriteSnapshotFromAsset(week);
        return true;
    }

    void WriteSnapshotFromAsset(DailyTaskWeekDto? week)
    {
        if (State.FromWeeklyRotation)
            Log.Warning($"{LogTag} Weekly event carries no snapshot (pre-snapshot build); backfilling from its slot's config.");
        else Log.Message(
            $"{LogTag} Legacy event (v{State.ConfigVersion}) carries no snapshot; pinning the table it has been running on.");

        State.StagesSnapshot = week?.Stages != null
            ? DailyTaskSettings.BuildStages(week, IsIaaSegment)
            : DailyTaskConfig.BuildLegacyDefaultStages();
        State.LightningThresholdsSnapshot = DailyTaskSettings.BuildThresholds(week);
    }

    bool BackfillAnnouncedTasks()
    {
        int count = State.AnnouncedTasks == null ? MarkClaimableTasksAnnounced().Count : 0;
        if (count > 0)
            Log.Message(
                $"{LogTag} Back-filled {count} already-claimable task(s) as announced (state predates the completion ledger).");
        return count > 0;
    }

    bool BackfillGrantIds()
    {
        int before = State.TaskGrantIds.Count + State.ThresholdGrantIds.Count;
        foreach (var (_, task) in AllTasks.Where(entry => IsOwed(entry.Task))) GrantIdOf(State.TaskGrantIds, task.Id);
        foreach (int threshold in State.ToBeCollectedLightningThresholds) GrantIdOf(State.ThresholdGrantIds, threshold);
        return State.TaskGrantIds.Count + State.ThresholdGrantIds.Count > before;
    }
}
