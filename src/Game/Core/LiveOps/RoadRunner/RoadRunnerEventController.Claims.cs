using Core.Analytics.LiveOps;
using Core.Economy;

namespace Core.LiveOps.RoadRunner;

/// <summary>
/// The chests. The player opens them on the screen; those that are left when the run ends are handed over together.
/// </summary>
public sealed partial class RoadRunnerEventController
{
    public IReadOnlyList<int> ClaimableSteps => State.ClaimableSteps;
    public IReadOnlyList<int> ClaimedSteps => State.ClaimedSteps;
    public bool HasPendingEndRewards => IsEnded && ClaimableSteps.Count > 0;

    /// <summary>The popup with a run's last rewards is open; the next run waits for it.</summary>
    public bool ResultsClaimPending { get; set; }

    /// <summary>Read every frame, so it checks without building the list.</summary>
    public bool HasPresentableEndRewards
    {
        get
        {
            if (!HasPendingEndRewards) return false;
            foreach (int index in State.ClaimableSteps)
            {
                if (Ladder.HasStep(index) && !IsStepClaimed(index) && Ladder.Steps[index].Rewards.Exists(static r => r.Amount > 0))
                    return true;
            }

            return false;
        }
    }

    public bool IsLadderFullyClaimed
    {
        get
        {
            int count = Ladder.StepCount, claimed = 0;
            while (claimed < count && IsStepClaimed(claimed)) claimed++;
            return count > 0 && claimed == count;
        }
    }

    public bool IsStepClaimable(int index) => State.ClaimableSteps.Contains(index);

    public bool IsStepClaimed(int index) => State.ClaimedSteps.Contains(index);

    public bool ClaimStep(int index)
    {
        if (!IsFeatureEnabled || !Ladder.HasStep(index) || !IsStepClaimable(index) || IsStepClaimed(index)) return false;
        GrantStep(index, isAutoClaim: false);
        RaiseChanged();
        return true;
    }

    public List<Reward> BuildPendingEndRewards() =>
        HasPendingEndRewards ? Reward.Aggregate(ClaimableSteps.Except(ClaimedSteps).SelectMany(Ladder.RewardsAt)) : [];

    public void ClaimPendingEndRewards()
    {
        if (!HasPendingEndRewards) return;
        foreach (int index in ClaimableSteps.ToArray()) GrantStep(index, isAutoClaim: true);
        RaiseChanged();
    }

    /// <summary>Steps that pay nothing need no popup.</summary>
    void SettleEmptyEndRewards()
    {
        if (!ResultsClaimPending && !HasPresentableEndRewards) ClaimPendingEndRewards();
    }

    string EnsureStepGrantId(int index) =>
        State.StepGrantIds.GetValueOrDefault(index) is { Length: > 0 } id ? id : State.StepGrantIds[index] = GrantIds.New();

    /// <summary>One step of the save: a killed program finds the chest both opened and paid, or neither.</summary>
    void GrantStep(int index, bool isAutoClaim)
    {
        var (rewards, grantId) = (IsStepClaimed(index) ? [] : Ladder.RewardsAt(index), EnsureStepGrantId(index));
        var transaction =
            EconomyTransaction.For(EconomySources.Event(FeatureKey), isAutoClaim ? PaymentMethod.Auto : PaymentMethod.Free)
            .WithSourceId($"{index}").WithLiveOps(FeatureKey, EventId).WithGrant(grantId);
        if (isAutoClaim) transaction = transaction.WithAnnouncement(AnnouncementSource.ResultClaim);
        using (GlobalSave.BeginStep())
        {
            if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
            State.ClaimableSteps.Remove(index);
            if (!IsStepClaimed(index)) State.ClaimedSteps.Add(index);
            Save();
        }

        if (Ladder.HasStep(index))
            LiveOpsAnalytics.StepCompleted(Context, StepId(index), index, "step", isAutoClaim, rewards, grantId);
    }
}
