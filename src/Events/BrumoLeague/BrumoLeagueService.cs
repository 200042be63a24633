using Core.Analytics;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using DorvoBrumo.Backend;
using Engine.Content;
using Engine.Drawing;
using Engine.Maths;
using ZarederIdeve.Contracts.Communication.HubDtos;
using static Core.LiveOps.BrumoLeague.BrumoLeagueResultStage;

namespace Core.LiveOps.BrumoLeague;

/// <summary>
/// Promenade Cup, the weekly league: won levels bring points against a lobby of bots, and the rank at the week's end moves the
/// player up or down eight tiers. The result is shown in stages, each of which is saved, before the next week begins.
/// </summary>
public sealed class BrumoLeagueService : LiveOpsService<BrumoLeagueService, BrumoLeagueState>,
    IEventAtStake, IEventPoints, ILevelListener
{
    public const string Key = "brumo_league";
    public const string LogTag = "[BrumoLeague]", StateKey = "brumo_league_state";

    const string UnlockSeenKey = "brumo_league_unlock_seen";

    [Authored] IntVariable m_currentLeague = null!;
    [Authored] BrumoLeagueTuningConfig? m_tuningConfig;

    readonly BrumoLeagueReports m_reports;
    readonly BrumoLeagueSeed m_seed;

    IProgressOfferSchedule? m_schedule;
    (BrumoLeagueBundleDto? Doc, int DebugMinutes) m_scheduleSource;

    public BrumoLeagueService() : base(Key, StateKey, LogTag)
    {
        m_reports = new BrumoLeagueReports(this);
        m_seed = new BrumoLeagueSeed(ApplySeedTierIfUnenrolled);
    }

    public override LiveOpsButtonId ButtonId => new("BrumoLeague", LiveOpsButtonGroup.MultiplayerEvent, 13);

    protected override bool IsSwitchedOn => BrumoLeagueConfig.Enabled;

    public override int UnlockLevel => BrumoLeagueConfig.UnlockLevel;

    public override bool IsTeaserCandidate => IsSwitchedOn && !IsUnlocked;

    public override bool HasActiveEvent => HasActiveLobby;

    public override long RemainingMs => HasLobby ? Math.Max(0, EndMs - NowMs) : 0;

    public string WarningType => "BrumoLeague";

    public bool IsAtStake => PointsAtStake > 0;

    public BrumoLeagueTier Tier => State.Tier;

    /// <summary>The old tier, until the player has been told of the new one.</summary>
    public BrumoLeagueTier DisplayTier =>
        ResultStage is None or NewLeagueScreen ? Tier : ResultFromTier;

    /// <summary>1 for the lowest tier, 0 while the player is in none.</summary>
    public int CurrentLeague => Math.Max(0, m_currentLeague.Value);

    public string? EventId => State.EventId;

    public override string RoundId => State.EventId ?? "";

    public int Points => State.Points;

    public long StartMs => State.StartMs;

    public long EndMs => State.EndMs;

    public bool HasLobby => State.HasLobby;

    public bool IsWeekOver => HasLobby && NowMs >= EndMs;

    public bool HasActiveLobby => HasLobby && !IsWeekOver;

    public bool IsAwaitingNextWeek => IsUnlocked && !HasLobby;

    public bool EverEnrolled => State.EverEnrolled;

    public bool HasParticipated => State.Participated;

    public int LobbySize => BrumoLeagueLobby.GetLobbySize(State);

    public int PromoteCount => State.League?.PromoteCount ?? 0;

    public int DemoteCount => State.League?.DemoteCount ?? 0;

    public bool CanPromote => BrumoLeagueTiers.CanPromote(Tier);

    public bool CanDemote => BrumoLeagueTiers.CanDemote(Tier);

    public static string PlayerName => PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : Loc.Get("leaderboard.you");

    /// <summary>What the latest win brought; 0 if it didn't count.</summary>
    public int LastWinPoints { get; private set; }

    public int PointsAtStake =>
        PointsAtStakeFor(LevelController.Instance != null ? LevelController.Instance.CurrentDifficulty : LevelDifficulty.Normal);

    public bool NeedsIntro => IsUnlocked && !State.IntroSeen;

    public bool NeedsWeekStartIntro => IsUnlocked && HasActiveLobby && !HasPendingResult && !NeedsIntro && IsWeekUnseen;

    /// <summary>0 while a week can be joined.</summary>
    public long TimeUntilNextWeekMs => Window switch
    {
        { Active: false } next => Math.Max(0, next.StartMs - NowMs),
        var running => IsTooLateFor(running) ? Math.Max(0, running.NextStartMs - NowMs) : 0,
    };

    /// <summary>The id of the week that can be joined now.</summary>
    public string? RunningWeekId => Window is { Active: true } window ? WeekId(window.StartMs) : null;

    public bool LastOpenWasFirstOfWeek { get; private set; }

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

    /// <summary>
    /// Nothing to hand over, no higher league to celebrate, and the player hasn't begun to look at it. Missed weeks have no
    /// table to begin with.
    /// </summary>
    public override bool HasEmptyResult => ResultStage == (HasLobby ? EventScreen : FinishPopup) && !HasPendingRewards
        && ResultOutcome != BrumoLeagueOutcome.RankUp;

    protected override bool PlaysOn => HasLobby || State.HasPendingResult;

    protected override long RivalsTick => State.LastSimTick;

    ProgressOfferWindow Window => (m_schedule ??= BrumoLeagueConfig.GetSchedule()).Resolve(NowMs);

    /// <summary>Between two windows the schedule names only the next, so the period is measured from within that one.</summary>
    long SchedulePeriodMs
    {
        get
        {
            long startMs = Window.StartMs;
            return m_schedule!.Resolve(startMs).NextStartMs - startMs;
        }
    }

    bool IsResultPresentationStale =>
        State.ResultPendingSinceMs > 0 && BrumoLeagueConfig.MaxPendingResultWeeks > 0
        && (NowMs - State.ResultPendingSinceMs) / SchedulePeriodMs >= BrumoLeagueConfig.MaxPendingResultWeeks;

    bool IsWeekUnseen => HasLobby && !IsIntroduced;

    public static Promise TestFetchSeedAsync() => BrumoLeagueSeed.TestFetchAsync();

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        m_seed.Listen();
        SetInitialLeagueValue();
    }

    public override void OnPlayerSaveReset()
    {
        base.OnPlayerSaveReset();
        SetInitialLeagueValue();
    }

    public override void OnQuit() => m_seed.StopListening();

    public override double CalculatePriorityScore() =>
        HasLobby ? LiveOpsButtonPriority.Score(StartMs, EndMs) : LiveOpsButtonPriority.Score(Window.StartMs, Window.EndMs);

    Sprite IEventPoints.PointsIcon => BrumoLeagueMenuButton.CurrentCollectible is var own && own != null
        ? own : Assets.Load<Sprite>("art/icons/trophy");

    /// <summary>Wins count before the introduction too, but they aren't shown until then.</summary>
    public int PointsAtStakeFor(LevelDifficulty difficulty) =>
        IsUnlocked && HasActiveLobby && State.IntroSeen ? PointsFor(difficulty) : 0;

    public int PointsFor(LevelDifficulty difficulty) => BrumoLeagueConfig.PointsForWin(State.Scoring, (int)difficulty);

    public List<BrumoLeagueLobby.Entry> GetLobby()
    {
        RefreshSimulation();
        return BrumoLeagueLobby.BuildRanking(State, PlayerName, PlayerProfile.Icon, PlayerProfile.Frame);
    }

    public int GetPlayerRank()
    {
        RefreshSimulation();
        return BrumoLeagueLobby.GetPlayerRank(State);
    }

    public ShopReward[] GetRankReward(int rank) => BrumoLeagueConfig.GetRankReward(State.RankRewards, Tier, rank);

    /// <summary>A win doesn't count for a week that it has only just opened, nor for one that has ended.</summary>
    public void OnLevelWon(int completedLevel, LevelDifficulty difficulty)
    {
        LastWinPoints = 0;
        bool hadLobby = HasLobby;
        NotifyUnlockIfNeeded(completedLevel);
        Tick();
        if (!IsUnlocked || !hadLobby || !HasActiveLobby || State.Settled) return;

        int before = Points;
        LastWinPoints = PointsFor(difficulty);
        State.Participated = true;
        AddPoints(LastWinPoints);
        BackendService.Instance.Progress.NotifyEventWin();
        Save();
        m_reports.Progressed(completedLevel, difficulty, Points - before);
        RaiseChanged();
    }

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level, win.Difficulty);

    public void AcknowledgeIntro()
    {
        if (State.IntroSeen) return;
        State.IntroSeen = true;
        Save();
        m_reports.IntroClosed();
        RaiseChanged();
    }

    public void AcknowledgeWeekStart() => MarkIntroduced();

    /// <inheritdoc cref="BrumoLeagueSeed.Apply"/>
    public void ApplySeedAnswer(GetBakedDataResponseDto answer) => m_seed.Apply(answer);

    /// <summary>A week that has begun keeps its end.</summary>
    public void ApplyScheduleUpdate()
    {
        ReadSchedule();
        TickAndNotify();
    }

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

    /// <summary>A look at the table counts as taking part, which spares the player the demotion for inactivity.</summary>
    public void NotifyScreenOpened(OpenCause openCause)
    {
        Tick();
        bool joinsIn = HasActiveLobby && !HasParticipated && BrumoLeagueConfig.ScreenOpenCountsAsActivity;
        if (joinsIn) State.Participated = true;
        LastOpenWasFirstOfWeek = IsWeekUnseen;
        if (LastOpenWasFirstOfWeek) AcknowledgeWeekStart();
        else if (joinsIn) SaveAndNotify();
        m_reports.ScreenOpened(openCause);
    }

    public void NotifyScreenClosed(bool animationFinished) => m_reports.ScreenClosed(animationFinished);

    public void NotifyResultsOpened(string? screen) => m_reports.ResultsOpened(screen);

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void DebugResetEvent()
    {
        State = new BrumoLeagueState();
        LastWinPoints = 0;
        SaveTickAndNotify();
    }

    public void DebugSetTier(BrumoLeagueTier tier)
    {
        State.Tier = tier;
        State.ClearWeek();
        SaveTickAndNotify();
    }

    public void DebugAddPoints(int amount)
    {
        if (!HasActiveLobby) return;
        State.Participated |= amount > 0;
        AddPoints(amount);
        SaveAndNotify();
    }

    public void DebugAddBotPoints(int maxPerBot)
    {
        if (!HasActiveLobby) return;
        RefreshSimulation();
        int maxPoints = BrumoLeagueConfig.MaxPoints;
        var bots = State.Bots.FindAll(bot => bot.Points < maxPoints);
        foreach (var bot in bots)
        {
            bot.Points = (int)Math.Min(maxPoints, bot.Points + 1L + Rng.Shared.Below(Math.Max(1, maxPerBot)));
            bot.LastProgressMs = NowMs;
        }

        if (bots.Count > 0) SaveAndNotify();
    }

    protected override void OnStateLoaded()
    {
        (BrumoLeagueConfig.Tuning, LastWinPoints) = (m_tuningConfig, 0);
        ReadSchedule();
        State.Tier = BrumoLeagueTiers.Clamp((int)State.Tier);
        ApplySeedTierIfUnenrolled();

        // Older versions saved no grant id.
        if (!State.Settled || !HasPendingRewards || !string.IsNullOrEmpty(State.PendingRewardsGrantId)) return;
        State.PendingRewardsGrantId = GrantIds.New();
        Save();
    }

    protected override void ReportStarted(bool isMigrated)
    {
        if (isMigrated) m_reports.StartedInOlderVersion();
        else m_reports.Started(EverEnrolled ? null : BrumoLeagueSeed.TierId, State.Excluded ? "return" : "auto");
    }

    /// <returns>The rank, 0 if the player took no part.</returns>
    protected override int DismissEmptyResult()
    {
        int rank = ResultRank;
        FastForwardPendingResult();
        return rank;
    }

    protected override int CountOwed() => PendingRewards.Count;

    protected override void TickLifecycle()
    {
        if (m_scheduleSource != BrumoLeagueConfig.ScheduleSource) ApplyScheduleUpdate();
        if (!MeetsUnlockLevel && !HasLobby) State.AwaitingSinceMs = 0;
        if (!IsUnlocked) return;

        EnsurePlayerName();
        RefreshSimulation();
        if (!State.Settled && IsWeekOver) SettleWeek();
        if (!State.Settled) SettleAwaitedWeeks();
        if (State.Settled) WatchPendingResult();
    }

    protected override void BeginDueRound()
    {
        if (State.Settled || HasActiveLobby) return;
        if (!BrumoLeagueConfig.AutoEnroll || !BrumoLeagueOnlineGate.IsOnline || !LiveOpsAssetService.IsReady(FeatureKey)) return;
        if (Window is not { Active: true } window) return;

        if (IsTooLateFor(window)) NoteAwaitingWeek(window);
        else StartWeek(window);
    }

    protected override void SettleWhileOff()
    {
        GrantPendingRewards(isAutoClaim: true);
        RaiseChanged();
    }

    static string WeekId(long startMs) => $"bl_{startMs}";

    static bool IsTooLateFor(ProgressOfferWindow window) => window.EndMs - NowMs < BrumoLeagueConfig.MinRemainingMs;

    static void EnsurePlayerName()
    {
        if (PlayerProfile.Name.Length > 0) return;
        string[] names = BrumoLeagueConfig.BotNames;
        PlayerProfile.Name = names[Rng.Shared.Below(names.Length)];
    }

    void AddPoints(int amount)
    {
        int points = (int)Math.Clamp((long)Points + amount, 0, BrumoLeagueConfig.MaxPoints);
        if (points > Points) State.PlayerLastProgressMs = NowMs;
        State.Points = points;
        RefreshSimulation();
    }

    void RefreshSimulation()
    {
        if (HasLobby) BrumoLeagueLobby.Simulate(State, Math.Min(NowMs + LivelyBots.LeadMs(), EndMs));
    }

    void SetInitialLeagueValue()
    {
        if (m_currentLeague.Value == 0) m_currentLeague.Value = (int)Tier + 1;
    }

    void NotifyUnlockIfNeeded(int completedLevel)
    {
        if (!IsFeatureEnabled || completedLevel < BrumoLeagueConfig.UnlockAfterLevel || Config.Get(UnlockSeenKey, false)) return;
        Config.Set(UnlockSeenKey, true, ConfigFlags.Synced);
        State.UnlockStartPending = true;
        State.UnlockCompletedLevel = completedLevel;
        Save();
    }

    void ApplySeedTierIfUnenrolled()
    {
        if (EverEnrolled || BrumoLeagueSeed.Tier is not { } tier || tier == Tier) return;
        State.Tier = tier;
        SaveAndNotify();
    }

    void ReadSchedule() => (m_schedule, m_scheduleSource) = (BrumoLeagueConfig.GetSchedule(), BrumoLeagueConfig.ScheduleSource);

    /// <summary>The week that the player came too late for isn't held against them.</summary>
    void NoteAwaitingWeek(ProgressOfferWindow window)
    {
        if (!EverEnrolled || State.AwaitingSinceMs >= window.EndMs) return;
        State.AwaitingSinceMs = window.EndMs;
        Save();
    }

    void StartWeek(ProgressOfferWindow window)
    {
        ApplySeedTierIfUnenrolled();
        State.ClearWeek();
        State.EventId = WeekId(window.StartMs);
        State.StartMs = window.StartMs;
        State.EndMs = window.EndMs;
        State.AwaitingSinceMs = 0;
        State.League = BrumoLeagueConfig.CaptureLeagueSnapshot(Tier);
        State.RankRewards = BrumoLeagueConfig.CaptureRankRewardSnapshot(Tier);
        State.Scoring = BrumoLeagueConfig.CaptureScoringSnapshot();
        BrumoLeagueLobby.GenerateBots(State, Tier, State.EventId);
        RefreshSimulation();

        // The report tells what led to this week, which is then forgotten.
        Begin(State);
        m_currentLeague.Value = (int)Tier + 1;
        State.ForgetWayHere();
        Save();
    }

    /// <summary>The lobby stays in the state, for the final table.</summary>
    void SettleWeek()
    {
        var (from, wasExcluded) = (Tier, State.Excluded);
        int rank = HasParticipated ? BrumoLeagueLobby.GetPlayerRank(State) : 0;
        State.PendingRewards = HasParticipated ? BrumoLeagueConfig.CopyRewards(GetRankReward(rank)) : [];
        if (HasParticipated) State.ApplyRank(rank);
        else State.ApplyInactiveWeeks(1);

        var earned = Tier;
        int missed = CountMissedWeeks(EndMs);
        State.ApplyInactiveWeeks(missed);
        RecordResult(from, rank, EventScreen);
        State.ResultRewardsFirst = earned > from && Tier < earned;
        Save();
        m_reports.Completed(missed, wasExcluded);
        RaiseChanged();
    }

    /// <summary>Weeks that passed while the player had no lobby.</summary>
    void SettleAwaitedWeeks()
    {
        int missed = State.AwaitingSinceMs > 0 && !HasLobby ? CountMissedWeeks(State.AwaitingSinceMs) : 0;
        if (missed < 1) return;

        var from = Tier;
        State.AwaitingSinceMs += missed * SchedulePeriodMs;
        State.UntoldResult = null; // it isn't last week's any more
        State.ApplyInactiveWeeks(missed);
        State.MissedWeeksForNextStart += missed;
        State.InactivityForNextStart = State.InactivityDemotions;
        if (State.FromLeagueForNextStart < 0) State.FromLeagueForNextStart = (int)from;
        if (Tier == from)
        {
            Save();
            return;
        }

        State.PendingRewards = [];
        RecordResult(from, rank: 0, FinishPopup);
        SaveAndNotify();
    }

    /// <summary>The whole periods between that moment and the start of the present window.</summary>
    int CountMissedWeeks(long settledEndMs) =>
        (int)Math.Clamp((Window.StartMs - settledEndMs) / SchedulePeriodMs, 0, BrumoLeagueConfig.MaxCatchUpWeeks);

    /// <param name="rank">0 if the player took no part.</param>
    void RecordResult(BrumoLeagueTier from, int rank, BrumoLeagueResultStage firstStage)
    {
        State.ClearResult();
        State.ResultFromTier = from;
        State.ResultToTier = Tier;
        State.ResultOutcome = BrumoLeagueTiers.ResolveOutcome(from, Tier);
        State.FinalRank = rank;
        State.ResultByInactivity = rank == 0;
        State.ResultPoints = Points;
        State.Settled = true;
        State.ResultStage = firstStage;
        State.ResultPendingSinceMs = NowMs;
        State.PendingRewardsGrantId = HasPendingRewards ? GrantIds.New() : null;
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
            .WithSourceId(BrumoLeagueReports.RankRewardId).WithLiveOps(FeatureKey, EventId).WithGrant(State.PendingRewardsGrantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);

        State.PendingRewards = [];
        var payout = BrumoLeagueRewards.Grant(rewards, transaction);
        Save();
        m_reports.Paid(rewards, isAutoClaim);
        BackendService.Instance.Progress.NotifyEventFinalized();
        return payout;
    }

    void RollIntoNextWeek()
    {
        State.ClearResult();
        State.ClearWeek();
        SaveTickAndNotify();
    }
}
