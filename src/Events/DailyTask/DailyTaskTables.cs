using Engine.Drawing;

namespace Core.LiveOps.DailyTask;

/// <summary>The authored weeks: what new weeks are made of, and what an old save without its tables was running on.</summary>
/// <param name="weeklyRotation">The weeks that take turns.</param>
/// <param name="legacy">
/// The tables of older versions, by version. New weeks use one only if there is no rotation, and none is shipped.
/// </param>
sealed class DailyTaskTables(List<DailyTaskRewardConfig> weeklyRotation, List<DailyTaskRewardConfig> legacy, int currentVersion)
{
    public List<Sprite> ThresholdIconPalette =>
        field ??= DailyTaskRewardConfig.CollectThresholdIcons([.. weeklyRotation, .. legacy]);

    public DailyTaskBundleDto LocalDocument => field ??=
        DailyTaskRewardConfig.BuildLocalDocument(weeklyRotation, FindLegacy(currentVersion), ThresholdIconPalette);

    /// <param name="nextSlot">The place in the rotation of the week that would start now.</param>
    public Sprite? ResolveThresholdIcon(DailyTaskState state, int nextSlot, LightningThresholdSnapshot milestone, int ordinal)
    {
        if (milestone.IconIndex is >= 0 and int index && index < ThresholdIconPalette.Count) return ThresholdIconPalette[index];
        var asset = FindAsset(state, nextSlot);
        var authored = asset != null ? asset.LightningThresholdRewards : [];
        var alike = authored.FirstOrDefault(other => other.Threshold == milestone.Threshold);
        return (alike ?? authored.ElementAtOrDefault(ordinal))?.Icon;
    }

    /// <summary>Gives a week that an older version has saved without its tables those that it has been running on.</summary>
    /// <returns>Whether anything was missing.</returns>
    public bool Complete(DailyTaskState state)
    {
        if (state is { HasSnapshot: true, ContentVersion: >= 1, LightningBarMaxSnapshot: >= 1 }) return false;
        var asset = FindAsset(state, state.WeeklyRotationSlot);
        var (week, version) = asset != null ? (asset.BuildWeek(ThresholdIconPalette), asset.ContentVersion) : (null, 1);
        if (!state.HasSnapshot || state.ContentVersion < 1) state.ContentVersion = version;
        if (!state.HasSnapshot || state.LightningBarMaxSnapshot < 1)
            state.LightningBarMaxSnapshot = DailyTaskSettings.LightningBarMaxOf(week);
        if (!state.HasSnapshot) WriteSnapshot(state, week);
        return true;
    }

    static void WriteSnapshot(DailyTaskState state, DailyTaskWeekDto? week)
    {
        if (state.FromWeeklyRotation)
        {
            Log.Warning($"{DailyTaskService.LogTag} Weekly event carries no snapshot (pre-snapshot build); backfilling from its "
                + "slot's config.");
        }
        else
        {
            Log.Message($"{DailyTaskService.LogTag} Legacy event (v{state.ConfigVersion}) carries no snapshot; pinning the table "
                + "it has been running on.");
        }

        state.StagesSnapshot = week?.Stages != null
            ? DailyTaskSettings.BuildStages(week, state.IsIaaSegment)
            : DailyTaskConfig.BuildLegacyDefaultStages();
        state.LightningThresholdsSnapshot = DailyTaskSettings.BuildThresholds(week);
    }

    /// <summary>The authored week that is closest to the one on record, which may have come from a document.</summary>
    DailyTaskRewardConfig? FindAsset(DailyTaskState state, int nextSlot)
    {
        if (state is { HasEvent: true, FromWeeklyRotation: false }) return FindLegacy(state.ConfigVersion);
        if (weeklyRotation.Count == 0) return FindLegacy(currentVersion);
        int slot = state.HasEvent ? state.WeeklyRotationSlot : nextSlot;
        return weeklyRotation[slot >= 0 && slot < weeklyRotation.Count ? slot : 0];
    }

    DailyTaskRewardConfig? FindLegacy(int version) =>
        AuthoredRevisions.Find(legacy, version, static asset => asset != null, $"{DailyTaskService.LogTag} No reward config");
}
