using Core.Analytics;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.Maths;

namespace Core.LiveOps.DartNight;

/// <summary>
/// Lantern Darts: for an hour, wins in a row earn more and more darts, which climb a track of rewards and a ranking of rivals.
/// A night starts by itself, is settled when its time is up, and makes room for the next once its result is claimed.
/// </summary>
public sealed class DartNightService : TimedRoundService<DartNightService, DartNightState>,
    ILevelEndRewardContributor, IResourceApplier, IBalanceSource, IEventAtStake
{
    public const string Key = "dart_night";
    public const string LogTag = "[DartNight]", StateKey = "dart_night_state";
    public const string ResultsKindSteps = "steps", ResultsKindRankReward = "rank_reward";

    /// <summary>Held the id of the night that was introduced, in old saves.</summary>
    const string StartSeenKey = "dart_night_start_seen";

    const string FirstEventKey = "dart_night_first_event", FirstEventConsumed = "consumed";
    const string JoinRecoveryKey = "dart_night_join_recovered_v1";

    [Authored] IntVariable m_dartNightWins = null!;
    [Authored] DartNightBots m_bots = null!;
    [Authored] DartNightRewardConfig? m_rewardConfig;

    readonly DartNightReports m_reports;
    readonly List<int> m_claimBuffer = [];

    /// <summary>The level whose darts are on their way.</summary>
    int? m_pendingWinLevel;

    public DartNightService() : base(Key, StateKey, LogTag) =>
        m_reports = new DartNightReports(this);

    public override LiveOpsButtonId ButtonId => new("DartNight", LiveOpsButtonGroup.MultiplayerEvent, 14);

    protected override bool IsSwitchedOn => DartNightFeature.Enabled;

    protected override long RivalsTick => State.LastSimMs;

    public override int UnlockLevel => DartNightConfig.Settings.UnlockLevel;

    public override bool IsTeaserCandidate => IsSwitchedOn && !IsUnlocked;

    /// <summary>While the darts are switched off, a night on record waits unseen.</summary>
    public override bool HasEvent => IsFeatureEnabled && base.HasEvent;

    public bool HasUnseenResults => HasEvent && State.Settled;

    public override bool HasEmptyResult =>
        HasUnseenResults && !ResultsClaimPending && GetClaimableSteps().Count == 0 && GetRankReward(State.FinalRank).Count == 0;

    public bool NeedsStartIntro => IsUnlocked && HasActiveEvent && !State.IntroShown;

    public bool IsFirstEvent => State.HasEvent && Config.Get(FirstEventKey, "") == State.EventId;

    public bool Joined => State.Joined;

    public int ContentVersion => State.ContentVersion;

    /// <summary>The popup with the night's last rewards is open.</summary>
    public bool ResultsClaimPending { get; private set; }

    public int PlayerScore => State.PlayerScore;

    public int StreakWins => State.StreakWins;

    /// <summary>The darts that the last won level brought.</summary>
    public int LastWinPoints { get; private set; }

    public IReadOnlyList<int> Multipliers => State.Multipliers ?? DartNightConfig.Settings.Multipliers;

    /// <summary>What the next win earns.</summary>
    public int CurrentMultiplier => Multipliers[Math.Clamp(StreakWins, 0, Multipliers.Count - 1)];

    public bool IsStreakAtStake => IsUnlocked && HasActiveEvent && Joined && StreakWins > 0;

    public DartNightTrack Track { get; private set; } = new([]);

    public int MaxProgress => Track.MaxProgress;

    public bool HasCompletedTrack => PlayerScore >= MaxProgress;

    string IEventAtStake.WarningType => "DartNight";

    bool IEventAtStake.IsAtStake => IsStreakAtStake;

    public override void OnCreate()
    {
        DartNightConfig.RewardConfig = m_rewardConfig;
        base.OnCreate();
    }

    public override void OnLateCreate()
    {
        EconomyService.Instance.RegisterApplier(GameResourceType.DartToken, this);
        base.OnLateCreate();
        RecoverMissedJoin();
    }

    public override void OnPlayerSaveReset()
    {
        (LastWinPoints, ResultsClaimPending) = (0, false);
        base.OnPlayerSaveReset();
        RecoverMissedJoin();
    }

    public override double CalculatePriorityScore() => ScoreByLength(DartNightConfig.DurationMs);

    /// <summary>Only wins after this earn darts.</summary>
    public void Join(string joinMethod)
    {
        Tick();
        if (!HasActiveEvent || Joined) return;
        State.Joined = true;
        Save();
        m_reports.Joined(joinMethod);
        RaiseChanged();
    }

    public void AcknowledgeStart() => MarkIntroduced();

    public List<DartNightLeaderboard.Entry> GetLeaderboard()
    {
        RefreshSimulation();
        string name = PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : Loc.Get("dart_night.you");
        return DartNightLeaderboard.BuildRanking(State, name, PlayerProfile.Icon, PlayerProfile.Frame);
    }

    public int GetPlayerRank()
    {
        RefreshSimulation();
        return State.Settled ? State.FinalRank : DartNightLeaderboard.GetPlayerRank(State);
    }

    void ILevelListener.OnLevelLost(FailCause cause) => OnLevelFailed();

    public void OnLevelFailed() => ResetStreak();

    public void ResetStreak()
    {
        if (!IsFeatureEnabled || StreakWins == 0) return;
        State.StreakWins = 0;
        Save();
        RaiseChanged();
    }

    /// <summary>A win's darts are granted with the level's reward through the economy, which applies them as score.</summary>
    public void Contribute(int completedLevel, List<Reward> into)
    {
        (m_pendingWinLevel, LastWinPoints) = (null, 0);
        Tick();
        if (!HasActiveEvent || !Joined) return;

        (m_pendingWinLevel, LastWinPoints) = (completedLevel, CurrentMultiplier);
        State.StreakWins++;
        BackendService.Instance.Progress.NotifyEventWin();
        into.Add(new Reward(GameResourceType.DartToken, LastWinPoints));
    }

    public ApplyResult Apply(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        if (type != GameResourceType.DartToken || delta == 0 || !HasActiveEvent || !Joined)
            return ApplyResult.None("unregistered");
        int? winLevel = transaction.Source == "level_end" ? m_pendingWinLevel : null;
        m_pendingWinLevel = null;

        int before = PlayerScore;
        State.PlayerScore = (int)Int128.Clamp((Int128)before + delta, 0, int.MaxValue);
        MintGrantIds();
        RefreshSimulation();
        Save();
        if (delta > 0) m_reports.Scored(before, delta, winLevel, transaction);
        RaiseChanged();
        return PlayerScore - before == delta ? ApplyResult.Full(delta) : new ApplyResult(Math.Abs(PlayerScore - before), "clamped");
    }

    BalanceSnapshot IBalanceSource.AddTo(BalanceSnapshot balances) => balances with { UserDartToken = PlayerScore };

    /// <summary>The next call overwrites the list.</summary>
    public IReadOnlyList<int> GetClaimableSteps()
    {
        Track.GetClaimableStepIndices(PlayerScore, State.ClaimedSteps, m_claimBuffer);
        return m_claimBuffer;
    }

    public bool IsStepClaimed(int index) => State.ClaimedSteps.Contains(index);

    public List<Reward> GetRankReward(int rank) =>
        Reward.Aggregate(Reward.ToRewards((State.RankRewards ?? DartNightConfig.Settings.RankRewards)
            .ElementAtOrDefault(rank - 1)?.Rewards));

    /// <summary>All that <see cref="ClaimEndReward"/> would pay.</summary>
    public List<Reward> GetEndRewards() =>
        HasUnseenResults ? Reward.Aggregate([.. GetRankReward(State.FinalRank), .. Track.BuildRewards(GetClaimableSteps())]) : [];

    public DartNightRewards.Payout ClaimStep(int index)
    {
        if (!HasEvent || !GetClaimableSteps().Contains(index)) return default;
        MintGrantIds();
        var (rewards, grantId) = (Track.GetStepAt(index).Rewards, State.StepGrantIds[index]);
        State.ClaimedSteps.Add(index);
        var payout = SaveAndPay(rewards, $"{index}", grantId);

        m_reports.StepClaimed(index, rewards, grantId);
        BackendService.Instance.Progress.NotifyEventStepsClaimed([index]);
        RaiseChanged();
        return payout;
    }

    /// <summary>Pays the rank and the steps that were left unclaimed, and clears the night.</summary>
    /// <returns>What the rank has paid.</returns>
    public DartNightRewards.Payout ClaimEndReward()
    {
        Tick();
        if (!HasUnseenResults) return default;
        foreach (int index in GetClaimableSteps().ToArray()) ClaimStep(index);
        DartNightRewards.Payout payout = default;
        if (!State.RankRewardClaimed && GetRankReward(State.FinalRank) is { Count: > 0 } rewards)
        {
            State.RankRewardClaimed = true;
            payout = SaveAndPay(rewards, DartNightReports.RankRewardStepId, State.RankRewardGrantId);
            m_reports.RankPaid(rewards);
        }

        ClearEvent();
        return payout;
    }

    public void BeginResultsClaim() => SetResultsClaimPending(true);

    public void EndResultsClaim() => SetResultsClaimPending(false);

    public void NotifyStartPopupOpened(OpenCause cause)
    {
        Tick();
        m_reports.IntroOpened(cause);
    }

    public void NotifyStartPopupJoinClicked() => m_reports.IntroJoined();

    public void NotifyStartPopupCloseClicked() => m_reports.IntroClosed();

    public void NotifyScreenOpened(OpenCause cause)
    {
        Tick();
        m_reports.ScreenOpened(cause);
    }

    public void NotifyScreenClosed(bool animationFinished) => m_reports.ScreenClosed(animationFinished);

    public void NotifyResultsOpened(string? kind) => m_reports.ResultsOpened(kind);

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void DebugResetEvent()
    {
        (LastWinPoints, ResultsClaimPending) = (0, false);
        ClearEvent();
    }

    protected override void OnStateLoaded()
    {
        bool isChanged = State.HasEvent && CompleteTables();
        RebuildTrack();
        if (!State.HasEvent) return;

        State.IntroShown |= Config.Get(StartSeenKey, "") == State.EventId;
        RememberFirstEvent(FirstEventConsumed);
        if (MintGrantIds() || isChanged) Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(isMigrated);

    protected override int DismissEmptyResult()
    {
        int rank = State.FinalRank;
        ClaimEndReward();
        return rank;
    }

    protected override int CountOwed() =>
        GetClaimableSteps().Count + (HasUnseenResults && GetRankReward(State.FinalRank).Count > 0 ? 1 : 0);

    protected override void TickLifecycle()
    {
        RefreshSimulation();
        if (IsEnded && !State.Settled) SettleEvent();
        if (HasUnseenResults && !Joined) DropEvent();
    }

    protected override void BeginDueRound()
    {
        if (!State.HasEvent && DartNightConfig.Settings.AutoStart) StartNewEvent();
    }

    protected override void SettleWhileOff()
    {
        if (HasUnseenResults) ClaimEndReward();
        foreach (int step in GetClaimableSteps().ToArray()) ClaimStep(step);
    }

    static void RememberFirstEvent(string eventId)
    {
        if (string.IsNullOrEmpty(Config.Get(FirstEventKey, ""))) Config.Set(FirstEventKey, eventId, ConfigFlags.Synced);
    }

    /// <returns>Whether anything was missing.</returns>
    bool CompleteTables()
    {
        if (State is { Steps: not null, RankRewards: not null, Multipliers.Count: > 0, ContentVersion: >= 1 }) return false;
        var legacy = DartNightConfig.LegacySettings;
        State.Steps ??= legacy.CaptureStepSnapshot();
        State.RankRewards ??= legacy.CaptureRankRewardSnapshot();
        if (State.Multipliers is not { Count: > 0 }) State.Multipliers = DartNightConfig.CaptureLegacyMultiplierSnapshot();
        if (State.ContentVersion < 1) State.ContentVersion = legacy.ContentVersion;
        return true;
    }

    /// <summary>A player who saw the intro without joining is joined, once.</summary>
    void RecoverMissedJoin()
    {
        if (!HasActiveEvent || Joined || !State.IntroShown || Config.Get(JoinRecoveryKey, false)) return;
        Config.Set(JoinRecoveryKey, true, ConfigFlags.Synced);
        Join("recovery");
    }

    void StartNewEvent()
    {
        var settings = DartNightConfig.Settings;
        long now = NowMs;
        State = new DartNightState
        {
            EventId = $"dn_{now}",
            StartMs = now,
            EndMs = now + DartNightConfig.DurationMs,
            Steps = settings.CaptureStepSnapshot(),
            RankRewards = settings.CaptureRankRewardSnapshot(),
            Multipliers = [.. settings.Multipliers],
            ContentVersion = settings.ContentVersion,
        };
        if (PlayerProfile.Name.Length == 0) PlayerProfile.Name = BotNames.All[Rng.Shared.Below(BotNames.All.Count)];
        DartNightLeaderboard.GenerateBots(State, settings.BotCount);
        RebuildTrack();
        RememberFirstEvent(State.EventId);
        Begin(State);
    }

    void SettleEvent()
    {
        State.FinalRank = GetPlayerRank();
        State.Settled = true;
        MintGrantIds();
        if (State.FinalRank == 1) m_dartNightWins.Value++;
        Save();
        BackendService.Instance.Progress.NotifyEventFinalized();
        m_reports.Completed();
        if (Joined) RaiseChanged();
    }

    /// <summary>The next night starts at once if it may.</summary>
    void ClearEvent()
    {
        DropEvent();
        TickAndNotify();
    }

    void DropEvent()
    {
        State = new DartNightState();
        RebuildTrack();
        Save();
    }

    void RefreshSimulation()
    {
        if (HasEvent) DartNightLeaderboard.Simulate(State, m_bots, Math.Min(NowMs, State.EndMs));
    }

    void SetResultsClaimPending(bool isPending)
    {
        if (ResultsClaimPending == isPending) return;
        ResultsClaimPending = isPending;
        RaiseChanged();
    }

    void RebuildTrack() =>
        Track = new DartNightTrack(State.Steps is { Count: > 0 } ? State.Steps : DartNightConfig.Settings.Steps);

    /// <returns>Whether any earned reward lacked a grant id.</returns>
    bool MintGrantIds()
    {
        bool minted = false;
        foreach (int index in GetClaimableSteps())
        {
            if (!string.IsNullOrEmpty(State.StepGrantIds.GetValueOrDefault(index))) continue;
            State.StepGrantIds[index] = GrantIds.New();
            minted = true;
        }

        if (!State.Settled || !string.IsNullOrEmpty(State.RankRewardGrantId) || GetRankReward(State.FinalRank).Count == 0)
            return minted;
        State.RankRewardGrantId = GrantIds.New();
        return true;
    }

    DartNightRewards.Payout SaveAndPay(IEnumerable<Reward> rewards, string sourceId, string? grantId)
    {
        var transaction = EconomyTransaction.For(EconomySources.Event(FeatureKey), PaymentMethod.Free)
            .WithSourceId(sourceId).WithLiveOps(FeatureKey, EventId).WithGrant(grantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);
        var payout = DartNightRewards.Grant(rewards, transaction);
        Save();
        return payout;
    }
}
