using Core.Economy;
using Core.Shop.Data;
using DorvoBrumo.Backend;
using static Core.LiveOps.BrumoLeague.BrumoLeagueResultStage;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// The stages of showing a result: final table, prize, new tier, next week. Each step is saved, and one that is acknowledged out
/// of turn does nothing.
/// </summary>
public sealed partial class BrumoLeagueService
{
    const string RankRewardId = "rank_reward";

    public BrumoLeagueResultStage ResultStage => State.ResultStage;

    public bool HasPendingResult => ResultStage != None;

    public BrumoLeagueTier ResultFromTier => State.ResultFromTier;

    public BrumoLeagueTier ResultToTier => State.ResultToTier;

    public BrumoLeagueOutcome ResultOutcome => State.ResultOutcome;

    public int ResultRank => State.FinalRank;

    public int ResultPoints => State.ResultPoints;

    public bool ResultByInactivity => State.ResultByInactivity;

    public bool ResultRewardsFirst => State.ResultRewardsFirst;

    public IReadOnlyList<ShopReward> PendingRewards => State.PendingRewards;

    public bool HasPendingRewards => State.PendingRewards.Count > 0;

    bool IsResultPresentationStale =>
        State.ResultPendingSinceMs > 0 && BrumoLeagueConfig.MaxPendingResultWeeks > 0
        && (NowMs - State.ResultPendingSinceMs) / SchedulePeriodMs >= BrumoLeagueConfig.MaxPendingResultWeeks;

    public void AcknowledgeResultsScreen()
    {
        if (ResultStage != EventScreen) return;
        State.ResultStage = ResultRewardsFirst ? RewardsPopup : FinishPopup;
        SaveAndNotify();
    }

    public BrumoLeagueRewards.Payout AcknowledgeRewardsPopup(bool isAutoClaim) =>
        PayAndMoveOn(RewardsPopup, FinishPopup, isAutoClaim);

    public BrumoLeagueRewards.Payout AcknowledgeFinishPopup(bool isAutoClaim) =>
        PayAndMoveOn(FinishPopup, NewLeagueScreen, isAutoClaim);

    public void AcknowledgeNewLeagueScreen()
    {
        if (ResultStage == NewLeagueScreen) RollIntoNextWeek();
    }

    /// <summary>Pays and closes a result without showing it.</summary>
    public void FastForwardPendingResult()
    {
        if (!HasPendingResult) return;
        GrantPendingRewards(isAutoClaim: true);
        RollIntoNextWeek();
    }

    /// <summary>A result can't be shown offline, so its timeout restarts when the connection is back.</summary>
    void WatchPendingResult()
    {
        if (!BrumoLeagueOnlineGate.IsOnline) MarkResultPendingOffline();
        else if (State.ResultPendingWentOffline) ResumeResultPresentationGrace();
        else if (IsResultPresentationStale) FastForwardPendingResult();
    }

    void MarkResultPendingOffline()
    {
        if (State.ResultPendingSinceMs <= 0 || State.ResultPendingWentOffline) return;
        State.ResultPendingWentOffline = true;
        Save();
    }

    void ResumeResultPresentationGrace()
    {
        State.ResultPendingWentOffline = false;
        if (State.ResultPendingSinceMs > 0) State.ResultPendingSinceMs = NowMs;
        Save();
    }

    BrumoLeagueRewards.Payout PayAndMoveOn(BrumoLeagueResultStage from, BrumoLeagueResultStage to, bool isAutoClaim)
    {
        if (ResultStage != from) return default;
        State.ResultStage = to;
        var payout = GrantPendingRewards(isAutoClaim);
        RaiseChanged();
        return payout;
    }

    BrumoLeagueRewards.Payout GrantPendingRewards(bool isAutoClaim)
    {
        var rewards = State.PendingRewards;
        if (rewards.Count == 0)
        {
            Save();
            return default;
        }

        if (string.IsNullOrEmpty(State.PendingRewardsGrantId)) State.PendingRewardsGrantId = GrantIds.New();
        var transaction = EconomyTransaction
            .For(EconomySources.Event(FeatureKey), isAutoClaim ? PaymentMethod.Auto : PaymentMethod.Free)
            .WithSourceId(RankRewardId).WithLiveOps(FeatureKey, EventId).WithGrant(State.PendingRewardsGrantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);

        // One save step: after a kill, the prize is paid and no longer owed, or neither.
        BrumoLeagueRewards.Payout payout;
        using (GlobalSave.BeginStep())
        {
            State.PendingRewards = [];
            payout = BrumoLeagueRewards.Grant(rewards, transaction);
            Save();
        }

        ReportPaid(rewards, isAutoClaim);
        BackendService.Instance.NotifyEventFinalized();
        return payout;
    }

    void RollIntoNextWeek()
    {
        if (HasLobby) State.LastStartMs = StartMs;
        State.ClearResult();
        State.ClearWeek();
        EnsureLobby();
        SaveAndNotify();
    }
}
