using System.Diagnostics.CodeAnalysis;

namespace Core.LiveOps.Journey;

/// <summary>Where the player stands on the ladder.</summary>
public sealed partial class JourneyService
{
    public IReadOnlyList<MilestoneData> Milestones => Ladder.Milestones;

    public int MilestoneCount => Ladder.MilestoneCount;

    public int ContentVersion => Ladder.ContentVersion;

    public bool IsUnlocked => HasLadder && PlayerLevel >= Ladder.FeatureUnlockLevel;

    public int LadderTopLevel => MilestoneCount > 0 ? Milestones[^1].UnlockLevel : int.MaxValue;

    /// <summary>The level through which rungs are paid.</summary>
    public int AnimatedThroughLevel => Math.Min(State.AnimatedThroughLevel, PlayerLevel);

    public int SilentClaimMaxLevel => Ladder.SilentClaimMaxLevel;

    public bool HasPendingClaims => Milestones.Any(IsPendingPayout);

    public bool HasPresentablePendingClaims => ClaimableCount > 0;

    /// <summary>The rungs that wait to be paid on the screen.</summary>
    public int ClaimableCount => Milestones.Count(rung => IsPendingPayout(rung) && !IsSilentPayout(rung));

    public int ClaimedCount => Milestones.Count(IsReached);

    public bool IsReached(MilestoneData milestone) => PlayerLevel >= milestone.UnlockLevel;

    /// <summary>A rung belongs to the player once it is reached, paid or not.</summary>
    public bool IsClaimed(MilestoneData milestone) => IsReached(milestone);

    public bool IsClaimed(string milestoneId) => Ladder.TryGetMilestone(milestoneId, out var milestone) && IsClaimed(milestone);

    public bool IsPendingPayout(MilestoneData milestone) => IsReached(milestone) && AnimatedThroughLevel < milestone.UnlockLevel;

    public bool IsSilentPayout(MilestoneData milestone) =>
        IsPendingPayout(milestone) && milestone.UnlockLevel <= SilentClaimMaxLevel;

    /// <summary>The first rung that isn't paid, reached or not; -1 at the top of the ladder.</summary>
    public int FrontierIndex()
    {
        for (int i = 0; i < MilestoneCount; i++)
        {
            if (IsPendingPayout(Milestones[i]) || !IsReached(Milestones[i])) return i;
        }

        return -1;
    }

    public bool IsMetaUnlocked(string? metaId) => !string.IsNullOrEmpty(metaId) && GetUnlockedMetaIds().Contains(metaId);

    /// <summary>The default background first, then in the order of the ladder.</summary>
    public List<string> GetUnlockedMetaIds()
    {
        var reached = Milestones.Where(rung => rung.HasBackground && IsReached(rung)).Select(rung => rung.MetaId!);
        if (Backgrounds.DefaultId.Length > 0) reached = reached.Prepend(Backgrounds.DefaultId);
        return [.. reached.Distinct()];
    }

    public bool TryGetNextLockedMeta([NotNullWhen(true)] out string? metaId, out int unlockLevel)
    {
        var next = Milestones.FirstOrDefault(rung => rung.HasBackground && !IsReached(rung));
        (metaId, unlockLevel) = (next?.MetaId, next?.UnlockLevel ?? 0);
        return metaId != null;
    }

    public void CollectPendingMilestones(List<MilestoneData> buffer)
    {
        buffer.Clear();
        buffer.AddRange(Milestones.Where(IsPendingPayout));
    }
}
