namespace Core.LiveOps;

/// <summary>Tells which of the locked features opens next; only that one shows its locked face.</summary>
public static class LiveOpsUnlockQueue
{
    /// <summary><see cref="int.MaxValue"/> if none is locked.</summary>
    public static int NextUnlockLevel(LiveOpsUnlockGroup group)
    {
        if (group is not (LiveOpsUnlockGroup.Event or LiveOpsUnlockGroup.Offer))
            throw new ArgumentOutOfRangeException(nameof(group));
        int level = int.MaxValue;
        for (int i = 0; i < Service.Services.Count; i++)
        {
            if (Service.Services[i] is ILiveOpsFeature feature && GroupOf(feature) == group && feature.IsTeaserCandidate)
                level = Math.Min(level, feature.UnlockLevel);
        }

        return level;
    }

    public static bool IsNextToUnlock(LiveOpsUnlockGroup group, int unlockLevel) =>
        unlockLevel != int.MaxValue && NextUnlockLevel(group) == unlockLevel;

    public static bool IsNextToUnlock(ILiveOpsFeature feature) =>
        feature.IsTeaserCandidate && IsNextToUnlock(GroupOf(feature), feature.UnlockLevel);

    static LiveOpsUnlockGroup GroupOf(ILiveOpsFeature feature) =>
        LiveOpsButtonPriority.KindOf(feature.ButtonId) == LiveOpsButtonKind.Event
            ? LiveOpsUnlockGroup.Event : LiveOpsUnlockGroup.Offer;
}

/// <summary>Groups for teasers: only one event and one offer at a time show their unlock level.</summary>
public enum LiveOpsUnlockGroup
{
    Event = 0,
    Offer = 1,
}
