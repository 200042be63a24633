using Core.Analytics;
using Core.Economy;
using Core.Gameplay;
using Core.Shop.Data;
using Core.Texts;
using Engine.Content;
using Engine.Drawing;
using Engine.Loop;

namespace Core.LiveOps.PowerPlay;

/// <summary>
/// Boardwalk Buggies, the daily race. Each local day is a window in which the player may start sessions: for half an hour, won
/// levels bring points against simulated rivals. After a session they see the final board, dismiss it, and are then handed the prize.
/// </summary>
public sealed class PowerPlayEventController : LiveOpsService<PowerPlayEventController, PowerPlayState>,
    IEventAtStake, IEventPoints, ILevelListener
{
    public const string Key = "power_play";
    public const string LogTag = "[PowerPlay]", StateKey = "power_play_state";

    /// <summary>The two payments, as analytics, the economy and the results popup name them.</summary>
    public const string JoinBonus = "join_bonus", RankReward = "rank_reward";

    public const string JoinSurfaceStartPopup = "start_popup", JoinSurfacePlayPopup = "play_popup";

    const long MinuteMs = TimeSpan.MillisecondsPerMinute;

    readonly LiveOpsSettingsCache<PowerPlayBundleDto, PowerPlaySettings> m_settings =
        new(PowerPlayBundle.Document, PowerPlaySettings.Resolve);

    [Authored] PowerPlayConfig m_config = null!;

    readonly PowerPlayReports m_reports;

    /// <summary>The inputs from which <see cref="m_rank"/> was computed.</summary>
    (long StartMs, long RivalsTick, int Score, long LastScoreMs) m_rankedAt;
    int m_rank;

    public PowerPlayEventController() : base(Key, StateKey, LogTag) =>
        m_reports = new PowerPlayReports(this);

    public PowerPlaySettings Settings => m_settings.Get(m_config.Document);
    public override LiveOpsButtonId ButtonId => new("PowerPlay", LiveOpsButtonGroup.MultiplayerEvent, 17);

    protected override bool IsSwitchedOn => PowerPlayFeature.Enabled;
    public override int UnlockLevel => Settings.UnlockLevel;
    public override bool IsTeaserCandidate => IsSwitchedOn && !IsUnlocked;
    public override bool HasActiveEvent => IsWindowLive || IsSessionLive || (IsOnCooldown && HasWindow && !IsNextRaceTomorrow);

    /// <summary>
    /// The time until whatever the player is waiting for: the session's end, the next session, or the last chance to start one.
    /// </summary>
    public override long RemainingMs =>
        State.SessionActive ? SessionRemainingMs
        : HasResult ? 0
        : IsOnCooldown ? CooldownRemainingMs
        : IsWindowLive ? WindowJoinableRemainingMs : WindowRemainingMs;

    public bool HasWindow => State.HasWindow;
    public string? WindowId => State.WindowId;
    public override string RoundId => State.WindowId ?? "";
    public long WindowEndMs => State.WindowEndMs;
    public bool HasJoinedWindow => HasWindow && State.JoinedWindow;
    public int WonSessionCount => State.WonSessionCount;
    public int MaxWinCount => Settings.MaxWinCount;
    public bool IsWindowLive => HasWindow && !IsWindowExpired && !IsWindowExhausted && !IsWindowPastCutoff;
    public bool UsesDebugWindow => m_config.DebugWindowMinutes > 0;
    public long WindowRemainingMs => Math.Max(0, WindowEndMs - NowMs);
    public long WindowJoinableRemainingMs => Math.Max(0, WindowJoinableEndMs - NowMs);
    public long WindowJoinableEndMs => UsesDebugWindow ? WindowEndMs : WindowEndMs - Settings.SessionCutoffMinutes * MinuteMs;

    /// <summary>Today's races are over, or will be when the pause after the last one has passed.</summary>
    public bool IsNextRaceTomorrow => HasWindow && !IsWindowExpired
        && (IsWindowExhausted || (NeedsResolve ? PauseAfterResultMs : CooldownRemainingMs) >= WindowJoinableRemainingMs);

    public long StartPopupSuppressionRemainingMs => Math.Max(0, State.StartPopupSuppressionEndMs - NowMs);

    public bool NeedsStartPopup => CanStartSession && StartPopupSuppressionRemainingMs == 0 && !IsIntroduced;

    /// <summary>A flow shows a result; the next window waits for it.</summary>
    public bool IsPresenting { get; set; }

    public bool CanStartSession => IsUnlocked && IsWindowLive && !State.SessionActive && !IsOnCooldown && !HasResult;
    public long SessionStartMs => State.SessionStartMs;

    /// <summary>A session never outlives its day.</summary>
    public long EffectiveSessionEndMs => HasWindow ? Math.Min(State.SessionEndMs, WindowEndMs) : State.SessionEndMs;

    public bool IsSessionLive => State.SessionActive && NowMs < EffectiveSessionEndMs;
    public bool IsSessionExpired => State.SessionActive && !IsSessionLive;
    public long SessionRemainingMs => State.SessionActive ? Math.Max(0, EffectiveSessionEndMs - NowMs) : 0;
    public int SessionScore => State.SessionActive ? State.SessionScore : 0;
    public int BotCount => State is { SessionActive: true, Bots.Count: > 0 } ? State.Bots.Count : Settings.BotCount;
    public int? ContentVersion => State.SessionActive ? State.Race?.ContentVersion : null;

    /// <summary>The points that the last won level brought.</summary>
    public int LastWinPoints { get; private set; }

    public int PlayerRank
    {
        get
        {
            var now = (SessionStartMs, RivalsTick, State.SessionScore, State.SessionLastScoreMs);
            if (m_rank == 0 || now != m_rankedAt) (m_rankedAt, m_rank) = (now, PowerPlayLeaderboard.PlayerRank(State, BoardNowMs));
            return m_rank;
        }
    }

    Sprite IEventPoints.PointsIcon => Assets.Load<Sprite>("art/icons/chequered-flag");
    string IEventAtStake.WarningType => "PowerPlay";
    bool IEventAtStake.IsAtStake => IsUnlocked && IsSessionLive;

    public bool NeedsResolve => State.NeedsResolve;

    /// <summary>Only on a later day. The race that the player has just driven ends with its board.</summary>
    public override bool HasEmptyResult => NeedsResolve && !ResolveWasSuccess && (IsWindowExpired || !HasJoinedWindow);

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

    public long CooldownRemainingMs => Math.Max(0, State.CooldownEndMs - NowMs);
    public bool IsOnCooldown => CooldownRemainingMs > 0;

    /// <summary>The game ended while the final board was shown. It isn't shown again.</summary>
    public bool IsResolveInterrupted { get; private set; }

    protected override long RivalsTick =>
        State.SessionActive ? (BoardNowMs - SessionStartMs) / LivelyBots.TickMs : 0;

    /// <summary>The day itself isn't the player's until they race.</summary>
    protected override bool PlaysOn => State.SessionActive || HasResult;

    static string PlayerName => PlayerProfile.Name.Length > 0 ? PlayerProfile.Name : Loc.Get("power_play.you");
    static DateTime Today => Time.LocalNow.Date;
    long PauseAfterResultMs =>
        (State.ResolveWasSuccess ? Settings.SuccessCooldownMinutes : Settings.FailCooldownMinutes) * MinuteMs;
    long BoardNowMs => Math.Min(NowMs, EffectiveSessionEndMs);
    bool IsWindowExpired => HasWindow && NowMs >= WindowEndMs;
    bool IsWindowExhausted => HasWindow && (State.WindowFinished || WonSessionCount >= MaxWinCount);
    bool IsWindowPastCutoff => HasWindow && !IsWindowExpired && WindowJoinableRemainingMs == 0;

    /// <summary>Ticks during levels too, where no menu button does.</summary>
    public override void OnUpdate() => Tick();

    public override double CalculatePriorityScore()
    {
        var (start, end) = HasWindow ? (State.WindowStartMs, WindowEndMs) : NextWindowSpan();
        return LiveOpsButtonPriority.Score(start, end);
    }

    public void AcknowledgeStartPopup()
    {
        if (CanStartSession) MarkIntroduced();
    }

    /// <summary>"Not now": a player who hasn't raced today is invited again after a while.</summary>
    public void SuppressStartPopup()
    {
        State.StartPopupSuppressionEndMs = NowMs + Settings.StartPopupSuppressionMinutes * MinuteMs;
        State.IntroShown = State.JoinedWindow;
        SaveAndNotify();
    }

    /// <summary>The board of the running session, or else the final one of the last.</summary>
    public IReadOnlyList<PowerPlayBoardEntry> GetLeaderboard() =>
        State.SessionActive
            ? PowerPlayLeaderboard.BuildRanking(State, PlayerName, PlayerProfile.Icon, BoardNowMs)
            : State.ResolveBoard;

    /// <summary>
    /// The points that lead to the finishing line: as many as the best rival has at the session's end. Since that never changes,
    /// nobody drives backwards because others score.
    /// </summary>
    public int GetCourseLength()
    {
        var final = State.SessionActive
            ? PowerPlayLeaderboard.BuildRanking(State, PlayerName, PlayerProfile.Icon, EffectiveSessionEndMs)
            : State.ResolveBoard;
        return Math.Max(1, final.Find(static racer => !racer.IsPlayer).Score);
    }

    public int PointsAtStakeFor(LevelDifficulty difficulty) =>
        IsUnlocked && IsSessionLive ? Math.Max(0, PointsForDifficulty(difficulty)) : 0;

    public int PointsForDifficulty(LevelDifficulty difficulty) =>
        ((State.SessionActive ? State.Race : null) ?? Settings.Race).PointsForDifficulty(difficulty);

    /// <returns>The bonus for joining. Its minutes are banked: the caller starts them.</returns>
    public IReadOnlyList<Reward> StartSession(string joinSurface)
    {
        if (!CanStartSession) return [];
        var (settings, now, isFirst) = (Settings, NowMs, !State.JoinedWindow);
        State.JoinedWindow = true;
        State.UntoldResult = null;
        State.SessionActive = true;
        State.SessionStartMs = now;
        State.SessionEndMs = now + settings.SessionDurationMinutes * MinuteMs;
        State.SessionScore = 0;
        State.SessionLastScoreMs = 0;
        LastWinPoints = 0;
        State.ResolveBoard = [];
        State.ResolveRank = 0;
        State.ResolveScore = 0;
        State.Race = settings.Race;
        State.RunId = $"{WindowId}_{now}";
        State.JoinBonusGrantId = GrantIds.New();
        PowerPlayLeaderboard.GenerateBots(State, State.RunId, settings, PlayerLevel);
        State.SessionCount++;
        State.IntroShown = true;
        State.StartPopupSuppressionEndMs = 0;
        m_reports.SessionStarted(isFirst, joinSurface);

        int minutes = settings.JoinInfiniteLivesMinutes;
        List<Reward> bonus = minutes > 0 ? [new(GameResourceType.InfiniteLives, minutes)] : [];
        using (TimedRewards.DeferActivation()) SaveAndPay(bonus, Transaction(JoinBonus, WindowId, State.JoinBonusGrantId));
        if (bonus.Count > 0) m_reports.JoinBonusPaid(bonus);
        RaiseChanged();
        return bonus;
    }

    void ILevelListener.OnLevelWon(LevelWin win) => OnLevelWon(win.Level, win.Difficulty);

    public void OnLevelWon(int completedLevel, LevelDifficulty difficulty)
    {
        LastWinPoints = PointsAtStakeFor(difficulty);
        if (LastWinPoints == 0) return;
        AddScore(LastWinPoints);
        m_reports.Progressed(completedLevel, difficulty);
    }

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
        State.NeedsResolve = false;
        State.ResolvePresented = false;
        State.CooldownEndMs = State.ResolveFinishedWindow ? 0 : NowMs + PauseAfterResultMs;
        State.CooldownWasSuccess = State is { ResolveFinishedWindow: false, ResolveWasSuccess: true };
        SaveAndNotify();
    }

    /// <summary>Pays the prize that waits, and closes its result.</summary>
    /// <returns>What was paid.</returns>
    public IReadOnlyList<Reward> GrantWinReward()
    {
        if (!NeedsResultPresentation) return [];
        var rewards = State.PendingResultRewardClaimed ? [] : BuildRankRewards(State.PendingResultRank);
        if (string.IsNullOrEmpty(State.PendingResultGrantId)) State.PendingResultGrantId = GrantIds.New();
        State.PendingResultRewardClaimed = true;
        State.HasPendingSuccessResult = false;
        SaveAndPay(rewards, Transaction(RankReward, State.PendingResultWindowId, State.PendingResultGrantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim));
        if (rewards.Count > 0) m_reports.PrizePaid(rewards);
        RaiseChanged();
        return rewards;
    }

    public void NotifyStartPopupOpened(OpenCause cause) => m_reports.IntroOpened(cause);

    public void NotifyStartPopupJoinClicked() => m_reports.IntroJoined();

    public void NotifyStartPopupCloseClicked() => m_reports.IntroClosed();

    public void NotifyScreenOpened(OpenCause cause) => m_reports.ScreenOpened(cause);

    public void NotifyScreenClosed() => m_reports.ScreenClosed();

    public void NotifyResultsOpened(string? screen) => m_reports.ResultsOpened(screen);

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void DebugAdjustScore(int delta)
    {
        if (!IsSessionLive) Log.Warning($"{LogTag} DebugAdjustScore ignored — no live session to score in.");
        else if (delta > 0 || (delta < 0 && SessionScore > 0)) AddScore(delta);
    }

    public void DebugBankWin() => OnLevelWon(0, LevelDifficulty.Normal);

    public void DebugBankHardWin() => OnLevelWon(0, LevelDifficulty.Hard);

    public void DebugBankSuperHardWin() => OnLevelWon(0, LevelDifficulty.SuperHard);

    public void DebugEndSessionNow()
    {
        if (State.SessionActive) State.SessionEndMs = NowMs;
        SaveAndNotify();
    }

    public void DebugStartNewWindow()
    {
        State.WindowDateKey = 0;
        State.WindowEndMs = 0;
        State.CooldownEndMs = 0;
        State.ClearSession();
        SaveAndNotify();
    }

    public void DebugClearCooldown()
    {
        State.CooldownEndMs = 0;
        State.CooldownWasSuccess = false;
        SaveAndNotify();
    }

    public void DebugWipeState()
    {
        State = new PowerPlayState();
        IsResolveInterrupted = false;
        SaveAndNotify();
    }

    protected override void OnStateLoaded()
    {
        (IsResolveInterrupted, LastWinPoints) = (State.NeedsResolve && State.ResolvePresented, 0);
        BackfillAnalyticsState();
        if (State.Race != null || !(State.SessionActive || HasResult || State.ResolveRank > 0)) return;

        // An older version saved this session, before there was a remote document.
        State.Race = PowerPlaySettings.Resolve(null, m_config.Document).Race;
        Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.WindowStarted(isMigrated);

    protected override int DismissEmptyResult()
    {
        AcknowledgeResolve();
        return ResolveRank;
    }

    protected override int CountOwed() => NeedsResultPresentation && !State.PendingResultRewardClaimed ? 1 : 0;

    protected override void TickLifecycle()
    {
        DiscardStateBelowUnlock();
        SettleSessionIfExpired();
        SendWindowCompletedIfDue();
        CompleteInterruptedResolve();
    }

    protected override void BeginDueRound()
    {
        if (LiveOpsSessionPhase.IsInitial && HasResult) return;
        if (HasWindow && (IsSessionLive || !IsWindowExpired || IsOnCooldown || IsPresenting)) return;
        if (UsesDebugWindow || State.WindowDateKey != DateKeyOf(Today)) StartNewWindow();
    }

    protected override void SettleWhileOff() => GrantWinReward();

    static int DateKeyOf(DateTime day) => day.Year * 10_000 + day.Month * 100 + day.Day;

    static long MidnightMs(DateTime day) =>
        new DateTimeOffset(day, Time.Provider.LocalTimeZone.GetUtcOffset(day)).ToUnixTimeMilliseconds();

    (long Start, long End) NextWindowSpan() => UsesDebugWindow
        ? (NowMs, NowMs + m_config.DebugWindowMinutes * MinuteMs)
        : (MidnightMs(Today), MidnightMs(Today.AddDays(1)));

    /// <summary>A cloud save with a lower level may contain a day's state, which is discarded.</summary>
    void DiscardStateBelowUnlock()
    {
        if (IsUnlocked || !HasWindow || State.SessionActive || HasResult || State.ResolveRank > 0) return;
        Log.Message($"{LogTag} Discarding window {WindowId} carried over below the unlock level "
            + $"(level {PlayerLevel} < {UnlockLevel}) — nothing of it is presented.");
        DebugWipeState();
    }

    void StartNewWindow()
    {
        State.WindowDateKey = DateKeyOf(Today);
        State.WindowId = $"pp_{State.WindowDateKey}";
        var (start, end) = NextWindowSpan();
        State.WindowStartMs = start;
        State.WindowEndMs = end;
        State.Reset();
        State.StartPopupSuppressionEndMs = 0;
        Begin(State);
    }

    void AddScore(int points)
    {
        State.SessionScore = int.CreateSaturating(Math.Max(0, (long)State.SessionScore + points));
        State.SessionLastScoreMs = State.SessionScore > 0 ? NowMs : 0;
        SaveAndNotify();
    }

    /// <summary>Only fixes the result: the pause begins when the player has seen it, and the prize is paid after that.</summary>
    void SettleSessionIfExpired()
    {
        if (!IsSessionExpired) return;
        var (context, end, isTruncated) = (m_reports.Context, EffectiveSessionEndMs, EffectiveSessionEndMs < State.SessionEndMs);
        State.ResolveBoard = [.. GetLeaderboard()];
        State.ResolveRank = PlayerRank;
        State.ResolveScore = SessionScore;
        bool isWon = BuildRankRewards(ResolveRank).Count > 0;
        if (isWon) State.WonSessionCount++;
        State.WindowFinished = WonSessionCount >= MaxWinCount || (!isWon && Settings.FailEndsWindow);
        if (isWon) HoldPrize(end, isTruncated);

        State.NeedsResolve = true;
        State.ResolvePresented = false;
        State.ResolveWasSuccess = isWon;
        State.ResolveFinishedWindow = State.WindowFinished;
        State.ClearSession();
        Save();
        m_reports.SessionEnded(context, end, isTruncated);
        RaiseChanged();
    }

    void HoldPrize(long sessionEndMs, bool isTruncated)
    {
        State.HasPendingSuccessResult = true;
        State.PendingResultRewardClaimed = false;
        State.PendingResultRank = State.ResolveRank;
        State.PendingResultScore = State.ResolveScore;
        State.PendingResultWindowId = WindowId;
        State.PendingResultRunId = State.RunId;
        State.PendingResultGrantId = GrantIds.New();
        State.PendingResultWonSessionCount = WonSessionCount;
        State.PendingResultFinishedWindow = State.WindowFinished;
        State.PendingResultSessionEndMs = sessionEndMs;
        State.PendingResultTruncatedByWindow = isTruncated;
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

    void SaveAndPay(List<Reward> rewards, EconomyTransaction transaction)
    {
        if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
        Save();
    }

    void SendWindowCompletedIfDue()
    {
        if (!HasWindow || State.CompletedSent || IsSessionLive || IsWindowLive) return;
        State.CompletedSent = true;
        Save();
        m_reports.WindowCompleted(IsWindowExpired || IsWindowPastCutoff, IsWindowExhausted && !IsWindowExpired);
    }

    /// <summary>Completes a window that a version without analytics has saved.</summary>
    void BackfillAnalyticsState()
    {
        bool lacksRunId = State.SessionActive && string.IsNullOrEmpty(State.RunId);
        bool lacksTier = State is { SessionActive: true, SessionTierIndex: < 0, Bots.Count: > 0 };
        bool lacksGrantId =
            NeedsResultPresentation && !State.PendingResultRewardClaimed && string.IsNullOrEmpty(State.PendingResultGrantId);
        if (!HasWindow || !(lacksRunId || lacksTier || lacksGrantId)) return;

        if (lacksRunId) State.RunId = $"{WindowId}_{SessionStartMs}";
        if (lacksTier) State.SessionTierIndex = State.Bots[0].TierIndex;
        if (lacksGrantId) State.PendingResultGrantId = GrantIds.New();
        Save();
    }
}
