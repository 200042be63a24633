using Core.Analytics;
using Core.Economy;
using DorvoBrumo.Ads;
using DorvoBrumo.IAP;
using DorvoBrumo.Retention;
using Engine.Maths;

namespace Core.LiveOps.DailyReward;

/// <summary>
/// Washed Ashore: once a day the player turns one of nine cards, and may watch a video to turn a second. A reward is paid when its
/// card is picked, and shown afterwards; one that lasts for some time is paid when it is shown.
/// </summary>
public sealed class DailyRewardEventService : PresentedRoundService<DailyRewardEventService, DailyRewardEventState>
{
    public const string Key = "daily_reward";
    public const string LogTag = "[DailyReward]", StateKey = "daily_reward_state";
    public const string PendingCompletedKey = DailyRewardCompletions.ParkedKey, AdPlacement = "daily_reward_bonus_pick";

    const string ScheduledIdPrefix = "drw_", LastCompletedIdKey = "daily_reward_last_completed_id";

    /// <summary>Tells a second run in one window, after a tester's reset, from the first.</summary>
    const string ResetMark = "_r";

    [Authored] DailyRewardsRewardConfig? m_rewardConfig;

    readonly DailyRewardReports m_reports;
    readonly DailyRewardCompletions m_completions = new(Key);

    IProgressOfferSchedule? m_schedule;
    string? m_nextRunIdSuffix;
    bool m_screenOpen, m_bonusAdPending;

    /// <summary>The run whose bonus reward is being shown; nothing follows that, so it then completes the run.</summary>
    string? m_bonusShownEventId;

    public DailyRewardEventService() : base(Key, StateKey, LogTag) =>
        m_reports = new DailyRewardReports(this);

    public override LiveOpsButtonId ButtonId => new("DailyReward", LiveOpsButtonGroup.PinnedOffer, 1);

    protected override bool IsSwitchedOn => DailyRewardFeature.Enabled;

    protected override bool ShowsWhatItSettles => true;

    public override int UnlockLevel => DailyRewardEventConfig.Settings.UnlockLevel;

    public int ContentVersion => State.HasEvent ? State.ContentVersion : 0;
    public long NextWindowStartMs => Window.NextStartMs;
    public bool IsWaitingForNextStart => !HasActiveEvent && !HasUnseenResults && !(MayBeginRound && CanJoin(Window));

    /// <summary>Time doesn't run out for a player who is looking at the board or watching its video.</summary>
    public bool HasLapsed => IsEnded && !m_screenOpen && !m_bonusAdPending;

    public DailyRewardPool Pool =>
        State is { HasEvent: true, Cards: { } own } ? new(own) : new(DailyRewardEventConfig.Settings.Cards);

    public int CardCount => Pool.Count > 0 ? DailyRewardsRewardConfig.CardCount : 0;
    public int WonRewardIndex => State.WonRewardIndex;
    public Reward? WonReward => Pool.RewardAt(WonRewardIndex);
    public bool HasSelection => State.HasEvent && State.HasSelection;
    public int SelectedCardIndex => State.SelectedCardIndex;
    public bool CanSelectCard => State.HasEvent && !State.Settled && !HasSelection && WonRewardIndex >= 0;
    public bool IsFirstRevealDone => State.HasEvent && State.RewardRevealed;
    public bool IsFirstRewardOwed => HasSelection && !State.RewardRevealed && WonReward != null;
    public bool IsBonusRewardOwed => HasBonusSelection && !State.BonusRevealed && BonusWonReward != null;
    public bool HasPendingRevealRewards => HasSelection && (IsFirstRewardOwed || IsBonusRewardOwed);

    /// <summary>Won, and not yet shown.</summary>
    public List<Reward> PendingRevealRewards => !HasSelection ? []
        : [.. new[] { IsFirstRewardOwed ? WonReward : null, IsBonusRewardOwed ? BonusWonReward : null }.OfType<Reward>()];

    /// <summary>The rewards are due to be shown. They wait for a bonus pick that is bought, and are then shown together.</summary>
    public bool ParkPendingRevealRewards => HasPendingRevealRewards && !IsBonusPickPending;

    public static bool IsPayer => IAPService.Instance.History.HasEverPurchased;

    public bool IsBonusBoard => HasSelection && (State.BonusPickUnlocked || State.RewardRevealed);
    public bool HasBonusPick => State.HasEvent && State.BonusPickUnlocked;
    public bool HasBonusSelection => State.HasEvent && State.HasBonusSelection;
    public int BonusSelectedCardIndex => HasBonusPick ? State.BonusSelectedCardIndex : -1;
    public Reward? BonusWonReward => HasBonusPick ? Pool.RewardAt(State.BonusWonRewardIndex) : null;
    public bool IsBonusPickPending => HasBonusPick && !HasBonusSelection && !HasLapsed;
    public bool CanSelectBonusCard => IsBonusPickPending && State.BonusWonRewardIndex >= 0;

    /// <summary>May run a script, so don't call it every frame.</summary>
    public bool IsAdPickAvailable => RunOffersAdPick() && AppLovinMaxService.Instance.RewardedEnabled;

    /// <summary>The first reward was shown, and the video can still be watched.</summary>
    public bool IsBonusOfferOpen => IsFirstRevealDone && State.BonusOfferKept && !HasBonusPick && RunOffersAdPick() && !HasLapsed;

    /// <summary>The first reward is yet to be shown, and a bonus pick could follow it.</summary>
    public bool OffersSecondRound => HasSelection && IsFirstRewardOwed && !HasBonusPick && RunOffersAdPick() && HasLeftoverRewards;

    public bool IsSecondChanceAvailable => IsBonusOfferOpen || IsBonusPickPending;
    public bool HasRoundAhead => IsSecondChanceAvailable || OffersSecondRound;

    public bool CanUnlockBonusPick =>
        HasSelection && !HasBonusPick && !HasLapsed && (!State.RewardRevealed || IsBonusOfferOpen)
        && HasLeftoverRewards;

    static long? SessionCount => RetentionAnalyticsService.Instance.SessionCount;

    IProgressOfferSchedule Schedule => m_schedule ??= DailyRewardEventConfig.GetSchedule();
    ProgressOfferWindow Window => Schedule.Resolve(NowMs);

    long RunWindowStartMs => State.WindowStartMs > 0 ? State.WindowStartMs
        : Schedule.Resolve(StartMs) is { Active: true } window && window.EndMs == EndMs ? window.StartMs
        : StartMs;

    bool HasLeftoverRewards
    {
        get
        {
            for (int card = 0; card < State.CardRewardIndices.Count; card++)
            {
                if (IsLeftover(card)) return true;
            }

            return false;
        }
    }

    public override void OnLateCreate()
    {
        PayPicks(isAutoClaim: true, isShown: false);
        base.OnLateCreate();
    }

    public override double CalculatePriorityScore() => State.HasEvent
        ? LiveOpsButtonPriority.Score(RunWindowStartMs, EndMs)
        : LiveOpsButtonPriority.Score(Window.StartMs, Window.EndMs);

    public void SetScreenOpen(bool open) => m_screenOpen = open;

    /// <summary>
    /// Clears a settled run, unless it has something left to show or to offer, and starts the next if that is due.
    /// </summary>
    public void StartNextEvent()
    {
        if (!IsFeatureEnabled) return;
        if (HasUnseenResults)
        {
            if (HasPendingRevealRewards || IsSecondChanceAvailable) return;
            ClearEvent();
            Tick();
        }

        RaiseChanged();
    }

    public void AcknowledgeResults()
    {
        FinishEvent();
        StartNextEvent();
    }

    /// <summary>Null while the card lies face down.</summary>
    public Reward? GetCardReward(int cardIndex)
    {
        if (!HasSelection || (IsBonusBoard && !HasBonusSelection)) return null;
        var layout = IsBonusBoard ? State.BonusCardRewardIndices : State.CardRewardIndices;
        return cardIndex >= 0 && cardIndex < layout.Count ? Pool.RewardAt(layout[cardIndex]) : null;
    }

    /// <returns>Whether the pick was taken and paid.</returns>
    public bool SelectCard(int cardIndex)
    {
        if (!IsFeatureEnabled || !State.HasEvent || HasSelection || State.Settled) return false;
        if (cardIndex < 0 || cardIndex >= CardCount) return Refuse($"card {cardIndex} is outside the {CardCount}-card board.");
        if (WonRewardIndex < 0)
            return Refuse("no winning reward was rolled for this run — check the pool's weights. Selection ignored.");

        State.SelectedCardIndex = cardIndex;
        State.CardRewardIndices = DailyRewardPool.LayOut(cardIndex, WonRewardIndex, Pool.RewardIndices);
        PayPicks(isAutoClaim: false, isShown: false);
        SettleEvent();
        return true;
    }

    /// <summary>The player takes what is shown, and its minutes start.</summary>
    public void PayShownRewards() => PayPicks(isAutoClaim: false, isShown: true);

    public void ConsumePendingRevealRewards()
    {
        if (!HasPendingRevealRewards) return;
        PayShownRewards();
        State.BonusOfferKept |= OffersSecondRound && IsAdPickAvailable;
        State.RewardRevealed |= IsFirstRewardOwed;
        State.BonusRevealed |= IsBonusRewardOwed;
        Save();
        if (IsSecondChanceAvailable) RaiseChanged();
        else StartNextEvent();
    }

    public void MarkBonusOfferShown()
    {
        if (!State.HasEvent || State.BonusOfferShown) return;
        State.BonusOfferShown = true;
        Save();
    }

    /// <returns>The id of the attempt to watch a video; null if that could buy nothing.</returns>
    public string? BeginPlayAgain()
    {
        if (!IsFeatureEnabled || !CanUnlockBonusPick) return null;
        string id = State.PendingAdAttemptId = DailyRewardReports.NewId();
        m_bonusAdPending = true;
        Save();
        m_reports.PlayAgainClicked(id);
        return id;
    }

    public void CancelPlayAgain(string? adAttemptId)
    {
        m_bonusAdPending = false;
        if (!State.HasEvent || State.PendingAdAttemptId != adAttemptId) return;
        State.PendingAdAttemptId = null;
        Save();
    }

    /// <returns>Whether the watched video bought the bonus pick.</returns>
    public bool CreditPlayAgain(string? adAttemptId)
    {
        bool isBought = CanUnlockBonusPick;
        m_bonusAdPending = false;
        if (!State.HasEvent) return false;
        string? id = string.IsNullOrEmpty(adAttemptId) ? State.PendingAdAttemptId : adAttemptId;
        State.PendingAdAttemptId = null;
        if (!isBought)
        {
            if (!string.IsNullOrEmpty(id)) State.UnusedAdCredits.Add(id);
            Save();
            return Refuse("the Play again credit could buy no bonus pick.");
        }

        var candidates = GetLeftoverRewardIndices();
        int weighted = Pool.PickWeightedIndex(candidates);
        State.BonusWonRewardIndex = weighted >= 0 ? weighted : candidates[Rng.Shared.Below(candidates.Count)];
        State.BonusPickUnlocked = true;
        State.BonusGrantId = GrantIds.New();
        State.BonusAdAttemptId = id;
        Save();
        m_reports.BonusUnlocked(isWeighted: weighted >= 0);
        RaiseChanged();
        return true;
    }

    /// <returns>Whether the pick was taken and paid.</returns>
    public bool SelectBonusCard(int cardIndex)
    {
        if (!IsFeatureEnabled || !CanSelectBonusCard) return false;
        if (cardIndex < 0 || cardIndex >= CardCount || cardIndex == SelectedCardIndex)
            return Refuse($"card {cardIndex} is not on the bonus board.");

        TurnBonusCard(cardIndex, isAutoClaim: false);
        return true;
    }

    public void NotifyScreenOpened(OpenCause openCause)
    {
        if (IsFeatureEnabled && State.HasEvent) m_reports.ScreenOpened(openCause, RunOffersAdPick());
    }

    public void NotifyScreenClosed(bool animationFinished, string closeMethod, bool bonusOfferShown)
    {
        m_reports.ScreenClosed(animationFinished, closeMethod, bonusOfferShown);
        m_screenOpen = false;
        if (IsEnded) Tick();
    }

    public void NotifyResultsOpened()
    {
        if (!IsFeatureEnabled || !State.HasEvent) return;
        bool showsBonus = HasSelection && IsBonusRewardOwed;
        m_bonusShownEventId = showsBonus ? EventId : null;
        m_reports.ResultsOpened(HasSelection && IsFirstRewardOwed ? WonReward : null, showsBonus ? BonusWonReward : null);
    }

    public void NotifyResultsClosed()
    {
        m_reports.ResultsClosed();
        (string? shown, m_bonusShownEventId) = (m_bonusShownEventId, null);
        if (shown != null && shown == EventId) SendCompleted(timeFinished: false);
    }

    public void DebugResetEvent()
    {
        m_completions.SendParked(NowMs, debug: true);
        SendCompleted(timeFinished: false, debug: true);
        m_nextRunIdSuffix = ResetMark + NowMs;
        ClearEvent();
        Config.Set(LastCompletedIdKey, "", ConfigFlags.Synced);
        m_schedule = null;
        TickAndNotify();
    }

    protected override bool IsHeldBySession => LiveOpsSessionPhase.HoldsWindowStart(DailyRewardEventConfig.Settings.StartsAtAppOpen);

    protected override void OnStateLoaded()
    {
        (DailyRewardEventConfig.RewardConfig, m_schedule) = (m_rewardConfig, null);
        if (!State.HasEvent) return;
        if (State is { Cards: not null, ContentVersion: > 0, CompletedSent: not null, PendingAdAttemptId: null }) return;

        var legacy = DailyRewardEventConfig.LegacySettings;
        State.Cards ??= DailyRewardEventConfig.CopyCards(legacy.Cards);
        if (State.ContentVersion < 1) State.ContentVersion = legacy.ContentVersion;
        State.CompletedSent ??= State.Settled;
        if (!State.RewardGranted) State.GrantId = OrNewGrantId(State.GrantId);
        State.PendingAdAttemptId = null;
        Save();
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(SessionCount, isMigrated);

    protected override int CountOwed() =>
        (IsFirstRewardOwed && !State.RewardGranted ? 1 : 0)
        + (HasBonusPick && BonusWonReward != null && !State.BonusRewardGranted ? 1 : 0);

    protected override void TickLifecycle()
    {
        m_completions.SendParked(NowMs);
        if (HasLapsed)
        {
            TurnPaidCard();
            SendCompleted(timeFinished: true);
        }

        if (IsUnlocked && HasLapsed) SettleEvent();
    }

    protected override void BeginDueRound()
    {
        if (State.HasEvent || !DailyRewardEventConfig.Settings.AutoStart) return;
        var window = Window;
        if (CanJoin(window)) StartNewEvent(window);
    }

    protected override void SettleWhileOff() => TurnPaidCard();

    static bool DecideAdPickEligibility() => DailyRewardAdPickFeature.Enabled && (DailyRewardAdPickFeature.IsForBuyers || !IsPayer);

    static bool Refuse(string why)
    {
        Log.Warning($"{LogTag} {why}");
        return false;
    }

    static string WindowIdOf(string eventId) =>
        eventId.IndexOf(ResetMark, StringComparison.Ordinal) is > 0 and var mark ? eventId[..mark] : eventId;

    static string OrNewGrantId(string? grantId) => string.IsNullOrEmpty(grantId) ? GrantIds.New() : grantId;

    static bool CanJoin(ProgressOfferWindow window) =>
        window.Active && SessionCount >= DailyRewardEventConfig.Settings.MinSession
        && !window.HasId(Config.Get(LastCompletedIdKey, ""), ScheduledIdPrefix);

    void StartNewEvent(ProgressOfferWindow window)
    {
        var cards = DailyRewardEventConfig.CaptureCardSnapshot();
        var pool = new DailyRewardPool(cards);
        int won = pool.PickWeightedIndex(pool.RewardIndices);
        if (won < 0)
        {
            Log.Warning($"{LogTag} no reward could be drawn — neither the daily_reward_config document nor the reward config asset "
                + "has a card with a non-zero weight. The run starts with nothing to pay out.");
        }

        string eventId = ScheduledIdPrefix + window.StartMs + m_nextRunIdSuffix;
        m_nextRunIdSuffix = null;
        Begin(new DailyRewardEventState
        {
            EventId = eventId,
            StartMs = NowMs,
            EndMs = window.EndMs,
            WindowStartMs = window.StartMs,
            Cards = cards,
            ContentVersion = DailyRewardEventConfig.Settings.ContentVersion,
            WonRewardIndex = won,
            GrantId = GrantIds.New(),
            AdPickEligible = DecideAdPickEligibility(),
            CompletedSent = false,
        });
    }

    void SettleEvent()
    {
        if (State.Settled) return;
        State.Settled = true;
        SaveAndNotify();
    }

    void ClearEvent()
    {
        if (State.HasEvent)
        {
            Config.Set(LastCompletedIdKey, WindowIdOf(EventId), ConfigFlags.Synced);
            if (IsEnded) SendCompleted(timeFinished: true);
            else if (State.CompletedSent != true) m_completions.Park(State, NowMs);
        }

        State = new DailyRewardEventState();
        Save();
    }

    bool RunOffersAdPick()
    {
        if (!State.HasEvent) return false;
        if (State.AdPickEligible == null && (State.AdPickEligible = DecideAdPickEligibility()) != null) Save();
        return State.AdPickEligible == true;
    }

    bool IsLeftover(int card) => card != SelectedCardIndex && Pool.HasReward(State.CardRewardIndices[card]);

    List<int> GetLeftoverRewardIndices() => [.. State.CardRewardIndices.Where((_, card) => IsLeftover(card))];

    /// <summary>What a video has paid for isn't lost: the game turns a card for a player who can't any more.</summary>
    void TurnPaidCard()
    {
        if (!HasBonusPick || HasBonusSelection || BonusWonReward == null) return;
        TurnBonusCard(SelectedCardIndex == 0 ? 1 : 0, isAutoClaim: true);
        // If the menu is open, no other flow would show it. The coins of both cards are missing in the counter until then.
        MenuFlows.Enqueue<DailyRewardEventEndRewardSequence>();
    }

    void TurnBonusCard(int cardIndex, bool isAutoClaim)
    {
        State.BonusSelectedCardIndex = cardIndex;
        State.BonusCardRewardIndices =
            DailyRewardPool.LayOut(cardIndex, State.BonusWonRewardIndex, GetLeftoverRewardIndices(), emptyCard: SelectedCardIndex);
        PayPicks(isAutoClaim, isShown: false);
        RaiseChanged();
    }

    /// <summary>A reward that lasts for some time waits until it is shown, since its minutes start with the payment.</summary>
    void PayPicks(bool isAutoClaim, bool isShown)
    {
        if (IsFirstRewardOwed && !State.RewardGranted && WonReward is { } won && (isShown || !RewardTypes.IsTimed(won.Type)))
            PayOut(won, State.GrantId = OrNewGrantId(State.GrantId), isBonus: false, isAutoClaim);
        if (IsBonusRewardOwed && !State.BonusRewardGranted && BonusWonReward is { } bonus
            && (isShown || !RewardTypes.IsTimed(bonus.Type)))
            PayOut(bonus, State.BonusGrantId = OrNewGrantId(State.BonusGrantId), isBonus: true, isAutoClaim);
    }

    /// <summary>The pick and its grant id are saved first, so the next start repeats a payment that didn't return.</summary>
    void PayOut(Reward reward, string grantId, bool isBonus, bool isAutoClaim)
    {
        Save();
        var transaction = EconomyTransaction.For(EconomySources.Event(FeatureKey), isBonus ? PaymentMethod.Ad : PaymentMethod.Free)
            .WithSourceId(isBonus ? 1 : 0).WithLiveOps(FeatureKey, EventId).WithGrant(grantId)
            .WithAnnouncement(AnnouncementSource.ResultClaim);
        var result = EconomyService.Instance.Grant([reward], transaction);
        if (isBonus) State.BonusRewardGranted = true;
        else State.RewardGranted = true;
        Save();
        if (result.Applied || result.AppliedReason is ChangeReasons.Duplicate or ChangeReasons.Owned)
            m_reports.PickPaid(reward, isBonus, isAutoClaim);
    }

    void SendCompleted(bool timeFinished, bool debug = false)
    {
        if (!State.HasEvent || State.CompletedSent == true) return;
        State.CompletedSent = true;
        Save();
        m_completions.Send(State, timeFinished, debug);
    }
}
