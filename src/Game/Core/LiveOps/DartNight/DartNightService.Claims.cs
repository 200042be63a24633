/*
 * Pays what a night has earned: track steps one by one through ClaimStep, and the final rank
 * through ClaimEndReward, which first claims the steps still open. Each payment needs a grant id
 * from MintGrantIds and a mark in State, and goes through SaveAndPay, which grants and saves
 * together. GetClaimableSteps fills one shared buffer, so its result must be copied before
 * anything that calls it again.
 */
using Core.Analytics.LiveOps;
using Core.Economy;
using DorvoBrumo.Backend;

namespace Core.LiveOps.DartNight;

/// <summary>The rewards of the track and of the final rank. Each gets its grant id when it is earned, and is paid once.</summary>
public sealed partial class DartNightService
{
    public const string ResultsKindSteps = "steps", ResultsKindRankReward = "rank_reward";

    const string RankRewardStepId = "rank_reward";

    readonly List<int> m_claimBuffer = [];

    public DartNightTrack Track { get; private set; } = new([]);

    public int MaxProgress => Track.MaxProgress;

    public bool HasCompletedTrack => PlayerScore >= MaxProgress;

    /// <summary>The next call overwrites the list.</summary>
    public IReadOnlyList<int> GetClaimableSteps()
    {
        Track.GetClaimableStepIndices(PlayerScore, State.ClaimedSteps, m_claimBuffer);
        return m_claimBuffer;
    }

    public bool IsStepClaimed(int index) => State.ClaimedSteps.Contains(index);

    /// <summary>
    /// Ranks count from 1, so rank 1 reads entry 0. The table saved with the night goes before the
    /// current settings.
    /// </summary>
    public List<Reward> GetRankReward(int rank) =>
        Reward.Aggregate(Reward.ToRewards((State.RankRewards ?? DartNightConfig.Settings.RankRewards)
            .ElementAtOrDefault(rank - 1)?.Rewards));

    /// <summary>All that <see cref="ClaimEndReward"/> would pay.</summary>
    public List<Reward> GetEndRewards() =>
        HasUnseenResults ? Reward.Aggregate([.. GetRankReward(State.FinalRank), .. Track.BuildRewards(GetClaimableSteps())]) : [];

    public DartNightRewards.Payout ClaimStep(int index)
    {
        // Refuses steps that are not reached, already claimed or unknown, which also makes a
        // second click harmless.
        if (!HasEvent || !GetClaimableSteps().Contains(index)) return default;
        // Must come before the step is marked: minting covers only claimable steps, and the next
        // line looks up the id.
        MintGrantIds();
        var (rewards, grantId) = (Track.GetStepAt(index).Rewards, State.StepGrantIds[index]);
        // Marked before paying, so that the save inside SaveAndPay includes the claim.
        State.ClaimedSteps.Add(index);
        var payout = SaveAndPay(rewards, $"{index}", grantId);

        LiveOpsAnalytics.StepCompleted(Context, StepId(index), index, "step", isAutoClaim: false, rewards, grantId);
        BackendService.Instance.NotifyEventStepsClaimed([index]);
        RaiseChanged();
        return payout;
    }

    /// <summary>Pays the rank and the steps that were left unclaimed, and clears the night.</summary>
    /// <returns>What the rank has paid.</returns>
    public DartNightRewards.Payout ClaimEndReward()
    {
        Tick();
        if (!HasUnseenResults) return default;
        // Copied, because each ClaimStep refills the buffer that this loop would otherwise be
        // reading.
        foreach (int index in GetClaimableSteps().ToArray()) ClaimStep(index);
        DartNightRewards.Payout payout = default;
        if (!State.RankRewardClaimed && GetRankReward(State.FinalRank) is { Count: > 0 } rewards)
        {
            State.RankRewardClaimed = true;
            payout = SaveAndPay(rewards, RankRewardStepId, State.RankRewardGrantId);
            LiveOpsAnalytics.StepCompleted(Context, RankRewardStepId, null, "final", isAutoClaim: false, rewards,
                State.RankRewardGrantId, LiveOpsParams.Create().Add("rank", State.FinalRank));
        }

        // Comes last, since the payment and report above still read the night's state. It also
        // runs when the rank pays nothing.
        ClearEvent();
        return payout;
    }

    static string StepId(int index) => $"step_{index}";

    /// <summary>
    /// Steps saved with the night take precedence, so a changed config doesn't alter a running
    /// track.
    /// </summary>
    void RebuildTrack() =>
        Track = new DartNightTrack(State.Steps is { Count: > 0 } ? State.Steps : DartNightConfig.Settings.Steps);

    /// <returns>Whether any earned reward lacked a grant id.</returns>
    bool MintGrantIds()
    {
        bool minted = false;
        foreach (int index in GetClaimableSteps())
        {
            // An existing id is kept, so repeated calls don't give the same reward a second one.
            if (!string.IsNullOrEmpty(State.StepGrantIds.GetValueOrDefault(index))) continue;
            (State.StepGrantIds[index], minted) = (GrantIds.New(), true);
        }

        // The rank gets an id only once the night is settled and only if it pays something;
        // otherwise the id stays empty.
        if (!State.Settled || !string.IsNullOrEmpty(State.RankRewardGrantId) || GetRankReward(State.FinalRank).Count == 0)
            return minted;
        State.RankRewardGrantId = GrantIds.New();
        return true;
    }

    /// <summary>One step of the save: a killed program finds the claim both marked and paid, or neither.</summary>
    DartNightRewards.Payout SaveAndPay(IEnumerable<Reward> rewards, string sourceId, string? grantId)
    {
        var transaction = EconomyTransaction.For(EconomySources.Event(FeatureKey), PaymentMethod.Free)
            .WithSourceId(sourceId).WithLiveOps(FeatureKey, EventId).WithGrant(grantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);
        // Stays open until the method returns, so the grant and the save fall into the same step.
        using var step = GlobalSave.BeginStep();
        var payout = DartNightRewards.Grant(rewards, transaction);
        Save();
        return payout;
    }
}
