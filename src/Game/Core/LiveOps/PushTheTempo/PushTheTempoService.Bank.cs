using Core.Economy;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The wins that are not paid yet, and their payment.</summary>
public sealed partial class PushTheTempoService
{
    public int BankedRewardCount => SpinCount - State.ClaimedCount;

    public bool HasBankedRewards => BankedRewardCount > 0;

    /// <summary>The bank is on its way to the results popup; no new board starts meanwhile. Not saved.</summary>
    public bool HasPendingClaimReveal { get; private set; }

    /// <summary>A payment has its grant id, but was not marked as done.</summary>
    bool HasUnfinishedClaim => State.LastClaimGrantId != null && State.LastClaimFrom == State.ClaimedCount
        && State.LastClaimTo >= State.LastClaimFrom && State.LastClaimTo < SpinCount;

    public List<Reward> GetBankedRewardsAggregated() =>
        Reward.Aggregate(RewardsOf(State.WonTileIndices.Skip(State.ClaimedCount)));

    /// <returns>Whether there is anything to reveal.</returns>
    public bool ParkPendingClaimRewards() => HasPendingClaimReveal |= HasBankedRewards;

    public void ClaimBankedRewards(bool isAutoClaim)
    {
        while (HasBankedRewards)
        {
            if (!HasUnfinishedClaim)
            {
                (State.LastClaimGrantId, State.LastClaimFrom, State.LastClaimTo) =
                    (GrantIds.New(), State.ClaimedCount, SpinCount - 1);
                Save();
            }

            PayLastClaim(isAutoClaim);
        }
    }

    /// <summary>Ends a reveal: pays what the player hasn't claimed, and makes room for the next board.</summary>
    public void ConsumePendingClaimRewards()
    {
        try { ClaimBankedRewards(isAutoClaim: true); }
        finally { HasPendingClaimReveal = false; }

        if (HasUnseenResults) StartNextEvent();
        else Tick();
        RaiseChanged();
    }

    List<Reward> RewardsOf(IEnumerable<int> tileIndices) =>
        [.. tileIndices.Select(GetTile).Where(static tile => tile is { IsValid: true }).Select(static tile => tile!.ToReward())];

    void PayLastClaim(bool isAutoClaim)
    {
        var (from, end) = (State.LastClaimFrom, State.LastClaimTo + 1);
        var tileIndices = State.WonTileIndices[from..end];
        var (rewards, sourceId) = (RewardsOf(tileIndices), $"bank_{from}_{end - 1}");
        var transaction = EconomyTransaction
            .For(EconomySources.Event(FeatureKey), isAutoClaim ? PaymentMethod.Auto : PaymentMethod.Free)
            .WithSourceId(sourceId).WithLiveOps(FeatureKey, HasEvent ? EventId : null).WithGrant(State.LastClaimGrantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);
        using (GlobalSave.BeginStep())
        {
            if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
            (State.ClaimedCount, State.PresentedCount) = (end, Math.Max(State.PresentedCount, end));
            Save();
        }

        ReportClaim(sourceId, isAutoClaim, rewards, tileIndices);
        RaiseChanged();
    }
}
