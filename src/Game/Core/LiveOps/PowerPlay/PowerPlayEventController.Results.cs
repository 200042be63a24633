using Core.Analytics.LiveOps;
using Core.Economy;

namespace Core.LiveOps.PowerPlay;

/// <summary>After a session: the player sees the final board, dismisses it, and is then handed the prize.</summary>
public sealed partial class PowerPlayEventController
{
    /// <summary>The two payments, as analytics, the economy and the results popup name them.</summary>
    public const string JoinBonus = "join_bonus", RankReward = "rank_reward";

    public bool NeedsResolve => State.NeedsResolve;
    public bool NeedsResultPresentation => State.HasPendingSuccessResult;
    public bool HasResult => NeedsResolve || NeedsResultPresentation;
    public int ResolveRank => State.ResolveRank;
    public int ResolveScore => State.ResolveScore;

    public bool ResolveWasSuccess => State.ResolveWasSuccess;

    public bool ResolveFinishedWindow => State.ResolveFinishedWindow;

    public int PendingResultRank => State.PendingResultRank;

    public int PendingResultScore => State.PendingResultScore;

    public int PendingResultWonSessionCount => State.PendingResultWonSessionCount;

    public bool PendingResultFinishedWindow => State.PendingResultFinishedWindow;

    public bool PendingResultTruncatedByWindow => State.PendingResultTruncatedByWindow;

    public bool CooldownWasSuccess => State.CooldownWasSuccess;

    public long CooldownRemainingMs => TimeUtility.LeftOfPause(
        State.CooldownEndMs, Math.Max(Settings.SuccessCooldownMinutes, Settings.FailCooldownMinutes) * MinuteMs);
    public bool IsOnCooldown => CooldownRemainingMs > 0;

    /// <summary>The game ended while the final board was shown. It isn't shown again.</summary>
    public bool IsResolveInterrupted { get; private set; }

    public List<Reward> BuildRankRewards(int rank) => (State.Race ?? Settings.Race).GetRankReward(rank);

    public void MarkResolvePresented()
    {
        if (!NeedsResolve || State.ResolvePresented) return;
        State.ResolvePresented = true;
        Save();
    }

    public void AcknowledgeResolve()
    {
        if (!IsFeatureEnabled || !NeedsResolve) return;
        State.NeedsResolve = State.ResolvePresented = false;
        int minutes = State.ResolveWasSuccess ? Settings.SuccessCooldownMinutes : Settings.FailCooldownMinutes;
        (State.CooldownEndMs, State.CooldownWasSuccess) =
            State.ResolveFinishedWindow ? (0, false) : (NowMs + minutes * MinuteMs, State.ResolveWasSuccess);
        SaveAndNotify();
    }

    /// <summary>Pays the prize that waits, and closes its result.</summary>
    /// <returns>What was paid.</returns>
    public IReadOnlyList<Reward> GrantWinReward()
    {
        if (!NeedsResultPresentation) return [];
        var rewards = State.PendingResultRewardClaimed ? [] : BuildRankRewards(State.PendingResultRank);
        if (string.IsNullOrEmpty(State.PendingResultGrantId)) State.PendingResultGrantId = GrantIds.New();
        (State.PendingResultRewardClaimed, State.HasPendingSuccessResult) = (true, false);
        SaveAndPay(rewards, Transaction(RankReward, State.PendingResultWindowId, State.PendingResultGrantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim));
        if (rewards.Count > 0)
        {
            LiveOpsAnalytics.StepCompleted(PendingResultContext, RankReward, null, "final", isAutoClaim: true, rewards,
                State.PendingResultGrantId, LiveOpsParams.Create().Add("rank", State.PendingResultRank));
        }

        RaiseChanged();
        return rewards;
    }

    void HoldPrize(long sessionEndMs, bool isTruncated)
    {
        (State.HasPendingSuccessResult, State.PendingResultRewardClaimed) = (true, false);
        (State.PendingResultRank, State.PendingResultScore) = (State.ResolveRank, State.ResolveScore);
        (State.PendingResultWindowId, State.PendingResultRunId, State.PendingResultGrantId) =
            (WindowId, State.RunId, GrantIds.New());
        (State.PendingResultWonSessionCount, State.PendingResultFinishedWindow) = (WonSessionCount, State.WindowFinished);
        (State.PendingResultSessionEndMs, State.PendingResultTruncatedByWindow) = (sessionEndMs, isTruncated);
    }

    void CompleteInterruptedResolve()
    {
        if (!IsResolveInterrupted) return;
        IsResolveInterrupted = false;
        AcknowledgeResolve();
        GrantWinReward();
    }

    EconomyTransaction Transaction(string sourceId, string? windowId, string? grantId) =>
        EconomyTransaction.For(EconomySources.Event(FeatureKey), PaymentMethod.Auto)
            .WithSourceId(sourceId).WithLiveOps(FeatureKey, windowId).WithGrant(grantId);

    /// <summary>One step of the save: a killed program finds the state changed and the rewards paid, or neither.</summary>
    void SaveAndPay(List<Reward> rewards, EconomyTransaction transaction)
    {
        using var step = GlobalSave.BeginStep();
        if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
        Save();
    }
}
