using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;

namespace Core.LiveOps.ProgressOffer;

/// <summary>Wins and claims. A stage gets its grant id when it is reached, and is paid once.</summary>
public sealed partial class ProgressOfferService : ILevelListener
{
    readonly List<int> m_claimBuffer = [];

    ProgressOfferTrack? m_track;
    IReadOnlyList<ProgressOfferStageSnapshot>? m_trackSource;

    /// <summary>The track of the current offer; without one, the track that the next would get.</summary>
    public ProgressOfferTrack Track
    {
        get
        {
            var source = State.Stages is { Count: > 0 }
                ? State.Stages
                : ProgressOfferConfig.Settings.GetStages(ActiveVariantIsPayer);
            if (m_track == null || source != m_trackSource)
                (m_track, m_trackSource) = (new ProgressOfferTrack(ProgressOfferConfig.BuildStages(source)), source);
            return m_track;
        }
    }

    public int Progress => State.Progress;

    public int MaxProgress => Track.MaxProgress;

    public ProgressOfferStage CurrentStage => Track.GetStage(Progress);

    public bool HasCompletedTrack => Progress >= MaxProgress;

    /// <summary>1 if the last won level counted, else 0.</summary>
    public int LastWinPoints { get; private set; }

    public bool HasPendingClaims => Purchased && GetClaimableStages().Count > 0;

    public bool HasPendingEndRewards => IsEnded && HasPendingClaims;

    public bool HasPendingReveal => State.HasEvent && State.PendingRevealStages.Count > 0;

    public bool AllStagesClaimed => State.HasEvent && State.ClaimedStages.Count >= Track.StageCount;

    /// <summary>Reached and not yet claimed, whether bought or not. The next call overwrites the list.</summary>
    public IReadOnlyList<int> GetClaimableStages()
    {
        Track.GetClaimableStageIndices(Progress, State.ClaimedStages, m_claimBuffer);
        return m_claimBuffer;
    }

    public bool IsStageClaimed(int index) => State.ClaimedStages.Contains(index);

    public long TotalCoinReward() => Reward.Total(Track.Stages.SelectMany(static stage => stage.Rewards), GameResourceType.Coin);

    public List<Reward> BuildPendingRevealRewards() => Track.BuildRewards(State.PendingRevealStages);

    public List<Reward> BuildPendingEndRewards() => HasPendingEndRewards ? Track.BuildRewards(GetClaimableStages()) : [];

    int ILevelListener.ListeningOrder => 10;

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level);

    public void OnLevelWon(int completedLevel)
    {
        LastWinPoints = 0;
        Tick();
        if (!IsFeatureEnabled || !HasActiveEvent) return;
        if (completedLevel >= UnlockLevel)
        {
            LastWinPoints = 1;
            State.Progress++;
            var reached = MintReachedStageGrantIds();
            Save();
            ReportWin(completedLevel, reached);
        }

        RaiseChanged();
    }

    public void ClaimStage(int index)
    {
        if (!IsFeatureEnabled || !Purchased || !GetClaimableStages().Contains(index)) return;
        GrantStage(index, isAutoClaim: false);
        TickAndNotify();
    }

    /// <summary>Pays what an offer that is over still owes, and keeps it to be shown.</summary>
    public bool CollectEndedStagesForReveal()
    {
        if (!IsFeatureEnabled || !HasPendingEndRewards) return false;
        PayForReveal();
        return true;
    }

    /// <summary>Pays what an offer that is over still owes, without showing it.</summary>
    public void ClaimPendingEndRewards()
    {
        if (!IsFeatureEnabled || !HasPendingEndRewards) return;
        GrantEndedStages();
        TickAndNotify();
    }

    public void ConsumeReveal()
    {
        if (!HasPendingReveal) return;
        State.PendingRevealStages.Clear();
        SaveTickAndNotify();
    }

    void PayForReveal()
    {
        using (GlobalSave.BeginStep())
        {
            State.PendingRevealStages.AddRange(GrantEndedStages());
            Save();
        }

        RaiseChanged();
    }

    /// <returns>The stages that had no grant id.</returns>
    List<int> MintReachedStageGrantIds()
    {
        List<int> minted = [.. GetClaimableStages().Where(index =>
            string.IsNullOrEmpty(State.StageGrantIds.GetValueOrDefault(index)))];
        foreach (int index in minted) State.StageGrantIds[index] = GrantIds.New();
        return minted;
    }

    int[] GrantEndedStages()
    {
        int[] owed = [.. GetClaimableStages()];
        foreach (int index in owed) GrantStage(index, isAutoClaim: true);
        return owed;
    }

    void GrantStage(int index, bool isAutoClaim)
    {
        MintReachedStageGrantIds();
        var (stage, grantId) = (Track.Stages[index], State.StageGrantIds[index]);
        var transaction = EconomyTransaction.For(EconomySources.Offer(FeatureKey), PaymentMethod.Iap)
            .WithSourceId(index).WithOffer(FeatureKey, EventId).WithPurchase(State.PurchaseGuid, State.PurchasedProductId)
            .WithGrant(grantId).WithAnnouncement(isAutoClaim ? AnnouncementSource.ResultClaim : AnnouncementSource.ProgressInstant);
        using (GlobalSave.BeginStep())
        {
            if (stage.Rewards.Count > 0) EconomyService.Instance.Grant(stage.Rewards, transaction);
            State.ClaimedStages.Add(index);
            Save();
        }

        ReportClaimed(stage, isAutoClaim, grantId);
    }
}
