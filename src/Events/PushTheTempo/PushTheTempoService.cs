using Core.Analytics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using Engine.Maths;

namespace Core.LiveOps.PushTheTempo;

/// <summary>
/// Pier Wheel: twice a week a board of prizes, each of which is won once. The first spin is free and the others are bought. Wins
/// are banked and paid together, and a board stays on record until its bank is paid.
/// </summary>
public sealed class PushTheTempoService : PresentedRoundService<PushTheTempoService, PushTheTempoState>, ILiveOpsOffer
{
    public const string Key = "push_the_tempo";
    public const string LogTag = "[PushTheTempo]", StateKey = "push_the_tempo_state";
    public const string LastCompletedIdKeyPrefix = "push_the_tempo_last_completed_id_";
    public const string PendingPaidSpinsKey = "push_the_tempo_pending_paid_spins";

    const string DebugEventIdPrefix = "debug_";
    const int RememberedDeliveries = 32;

    [Authored] PushTheTempoTuningConfig? m_tuningConfigSlot1, m_tuningConfigSlot2;

    readonly PushTheTempoReports m_reports;

    /// <summary>A board is never settled while its screen is open.</summary>
    bool m_screenOpen;

    /// <summary>A spin was paid while the wheel was closed, and is to be played at the next visit. Not saved.</summary>
    bool m_spinWaits;

    /// <summary>The number of wins that the present reveal lists or has paid. A spin that arrives meanwhile isn't among them.</summary>
    int m_revealEnd;

    public PushTheTempoService() : base(Key, StateKey, LogTag) =>
        m_reports = new PushTheTempoReports(this);

    public override LiveOpsButtonId ButtonId => new("PushTheTempo", LiveOpsButtonGroup.PinnedOffer, 6);

    protected override bool IsSwitchedOn => HasEvent ? PushTheTempoFeature.Enabled : PushTheTempoConfig.Enabled;

    public override int UnlockLevel => PushTheTempoConfig.UnlockLevel;

    public override bool HasActiveEvent => RemainingMs > 0 && !State.Settled;

    public int Slot => HasEvent ? State.Slot : -1;

    public override bool IsResultsFlowInProgress =>
        State.ResultsFlowInProgress || (HasUnseenResults && (HasPendingClaimReveal || HasBankedRewards));

    public bool HasJoinableWindow => FindJoinableWindow().HasWindow;

    public long NextWindowStartMs => PushTheTempoConfig.NextStartMs(NowMs);

    public bool IsWaitingForNextStart => !HasActiveEvent && !HasUnseenResults && !HasPendingClaimReveal && !HasJoinableWindow;

    public IReadOnlyList<PushTheTempoTileDto> Tiles => State.Board;

    public int TileCount => Tiles.Count;

    public int SpinCount => State.WonTileIndices.Count;

    public int NextSpinStage => SpinCount;

    public int RemainingTileCount
    {
        get
        {
            int count = 0;
            for (int i = 0; i < TileCount; i++) count += IsDrawable(i) ? 1 : 0;
            return count;
        }
    }

    public bool AreAllTilesWon => TileCount > 0 && RemainingTileCount == 0;

    public int PendingPresentationCount => SpinCount - State.PresentedCount;

    public bool HasPendingPresentation => PendingPresentationCount > 0;

    public int PendingPresentationWinIndex => HasPendingPresentation ? State.PresentedCount : -1;

    public int PaidSpinCount => Math.Max(0, SpinCount - (State.FreeSpinUsed ? 1 : 0));

    public bool IsNextSpinFree => HasEvent && !State.FreeSpinUsed;

    public bool CanSpin => HasActiveEvent && RemainingTileCount > 0;

    public bool CanPurchaseSpin => CanSpin && !IsNextSpinFree;

    public int PendingPaidSpins
    {
        get => Math.Max(0, Config.Get(PendingPaidSpinsKey, 0));
        private set => Config.Set(PendingPaidSpinsKey, value, ConfigFlags.Synced);
    }

    public int BankedRewardCount => SpinCount - State.ClaimedCount;

    public bool HasBankedRewards => BankedRewardCount > 0;

    public bool IsClaimDue => HasBankedRewards && (!IsSpinWaiting || State.PresentedCount > State.ClaimedCount);

    /// <summary>The bank is on its way to the results popup; no new board starts meanwhile. Not saved.</summary>
    public bool HasPendingClaimReveal { get; private set; }

    public bool IsDebugEvent => EventId.StartsWith(DebugEventIdPrefix, StringComparison.Ordinal);

    public OfferContext AnalyticsContext => new(FeatureKey, HasEvent ? EventId : null, OfferId);

    public string? OfferId => !HasEvent ? null : IsDebugEvent ? "debug" : PushTheTempoBundle.KeyForSlot(Slot);

    public OpenCause LastOpenCause => m_reports.LastOpenCause;

    public string LastOpenViewType => m_reports.LastOpenViewType;

    bool IsSpinWaiting => m_spinWaits && IsUnsettled;

    int ClaimEnd => HasPendingClaimReveal ? Math.Clamp(m_revealEnd, State.ClaimedCount, SpinCount) : SpinCount;

    bool HasWeightedTile => Tiles.Where((tile, i) => IsDrawable(i) && tile.WeightAt(NextSpinStage) > 0).Any();

    /// <summary>A payment has its grant id, but was not marked as done.</summary>
    bool HasUnfinishedClaim => State.LastClaimGrantId != null && State.LastClaimFrom == State.ClaimedCount
        && State.LastClaimTo >= State.LastClaimFrom && State.LastClaimTo < SpinCount;

    /// <summary>A board that an older version saved lacks it.</summary>
    long RunWindowStartMs => State.WindowStartMs > 0 ? State.WindowStartMs
        : PushTheTempoConfig.Get(Slot).GetWindow(StartMs) is var window && window.EventId == EventId ? window.StartMs : StartMs;

    public override void OnCreate()
    {
        PushTheTempoConfig.SetTuning(0, m_tuningConfigSlot1);
        PushTheTempoConfig.SetTuning(1, m_tuningConfigSlot2);
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.PushTheTempo, GoodsOf, TakePurchase);
    }

    public override double CalculatePriorityScore()
    {
        if (HasEvent) return LiveOpsButtonPriority.Score(RunWindowStartMs, EndMs);
        var earliest = PushTheTempoWindow.None;
        foreach (var slot in PushTheTempoConfig.Slots) earliest = Earlier(earliest, slot.GetWindow(NowMs));
        return LiveOpsButtonPriority.Score(earliest.StartMs, earliest.EndMs);
    }

    public void SetScreenOpen(bool open)
    {
        m_screenOpen = open;
        m_spinWaits &= !open;
    }

    /// <summary>Settles a board whose last win has been presented.</summary>
    public bool TryFinalizeEvent()
    {
        if (!IsUnsettled || !AreAllTilesWon || HasPendingPresentation) return false;
        SettleEvent(expired: false);
        return true;
    }

    public void StartNextEvent()
    {
        if (HasUnseenResults && HasBankedRewards)
        {
            Log.Warning($"{LogTag} StartNextEvent refused — the bank hasn't been paid yet.");
            return;
        }

        if (HasUnseenResults) MoveOn();
        RaiseChanged();
    }

    public void AcknowledgeResults()
    {
        FinishEvent();
        StartNextEvent();
    }

    public PushTheTempoTileDto? GetTile(int index) => index >= 0 && index < TileCount ? Tiles[index] : null;

    public bool IsTileWon(int index) => State.WonTileIndices.Contains(index);

    public bool IsTileAwaitingPresentation(int index) => State.WonTileIndices.IndexOf(index) >= State.PresentedCount;

    public int PeekPendingPresentationTile() => HasPendingPresentation ? State.WonTileIndices[State.PresentedCount] : -1;

    public void ConsumePendingPresentation()
    {
        if (!HasPendingPresentation) return;
        State.PresentedCount++;
        SaveAndNotify();
    }

    /// <summary>
    /// Each tile's share of the next spin: both the draw and the odds that the player reads come from here. If all that are left
    /// weigh nothing, they are equally likely.
    /// </summary>
    public long[] GetNextSpinWeights()
    {
        bool isUniform = !HasWeightedTile;
        return [.. Tiles.Select((tile, i) => !IsDrawable(i) ? 0L : isUniform ? 1 : tile.WeightAt(NextSpinStage))];
    }

    public string GetNextSpinProductId() =>
        HasEvent && !IsNextSpinFree ? PushTheTempoConfig.ProductIdForSpin(State.RoundProductIds, PaidSpinCount + 1) : "";

    public float GetNextSpinFallbackPriceUSD() => ShopProductRegistrar.FindRow(GetNextSpinProductId())?.PriceUSD ?? 0;

    public bool IsCommittedSpinFree(int winIndex) => HasEvent && winIndex == 0 && State.FreeSpinUsed;

    public string GetCommittedSpinProductId(int winIndex) => HasEvent && winIndex >= 0 && !IsCommittedSpinFree(winIndex)
        ? PushTheTempoConfig.ProductIdForSpin(State.RoundProductIds, State.FreeSpinUsed ? winIndex : winIndex + 1)
        : "";

    public bool CommitFreeSpin()
    {
        if (!CanSpin || !IsNextSpinFree)
        {
            Log.Warning($"{LogTag} free spin refused — "
                + (CanSpin ? "this event's free spin is already used." : "no live event or no tile left."));
            return false;
        }

        CommitSpin(isFree: true, productId: null);
        RaiseChanged();
        return true;
    }

    /// <summary>
    /// Every spin product is worth one spin, also after the board's end as long as that isn't settled. It wins the prize that was
    /// drawn when it was bought, if the board still has that.
    /// </summary>
    /// <returns>Whether it was spun now.</returns>
    public bool OnSpinPurchaseGranted(string? productId, PurchaseDelivery? delivery)
    {
        string? obstacle = !HasEvent ? "no_event" : State.Settled ? "settled" : RemainingTileCount == 0 ? "board_complete" : null;
        if (!RememberDelivery(delivery?.GrantId)) return false;
        if (obstacle == null) CommitSpin(isFree: false, productId, delivery?.Goods);
        else CarryOrphanedPurchase(productId, delivery, obstacle);
        m_spinWaits |= obstacle == null && !m_screenOpen;
        if (obstacle == null && delivery is { IsRestore: false }) m_reports.Purchased(delivery);
        RaiseChanged();
        return obstacle == null;
    }

    public List<Reward> GetBankedRewardsAggregated() =>
        Reward.Aggregate(RewardsOf(State.WonTileIndices[State.ClaimedCount..ClaimEnd]));

    /// <returns>Whether there is anything to reveal.</returns>
    public bool ParkPendingClaimRewards()
    {
        if (HasPendingClaimReveal || !HasBankedRewards) return HasPendingClaimReveal;
        m_revealEnd = IsSpinWaiting && IsClaimDue ? State.PresentedCount : SpinCount;
        return HasPendingClaimReveal = true;
    }

    public void ClaimBankedRewards(bool isAutoClaim)
    {
        while (State.ClaimedCount < ClaimEnd)
        {
            if (!HasUnfinishedClaim)
            {
                State.LastClaimGrantId = GrantIds.New();
                State.LastClaimFrom = State.ClaimedCount;
                State.LastClaimTo = ClaimEnd - 1;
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

        if (HasUnseenResults && !HasBankedRewards) StartNextEvent();
        else Tick();
        RaiseChanged();
    }

    public void NotifyScreenOpened(OpenCause cause) => m_reports.ScreenOpened(cause);

    /// <summary>The player has left the screen, so a board that has ended is settled now.</summary>
    public void NotifyScreenClosed(bool animationFinished)
    {
        NotifyScreenHidden(animationFinished);
        if (HasEvent) Tick();
    }

    public void NotifyScreenHidden(bool animationFinished)
    {
        m_screenOpen = false;
        m_reports.ScreenClosed(animationFinished);
    }

    public void NotifyResultsOpened() => m_reports.ResultsOpened();

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void DebugResetEvent()
    {
        Cancel();
        foreach (var slot in PushTheTempoConfig.Slots) Config.Set(slot.LastCompletedIdKey, "", ConfigFlags.Synced);
        PushTheTempoBundle.ClearAllCaches();
        TickAndNotify();
    }

    /// <summary>Starts a slot's board outside of its window.</summary>
    public void DebugStartEvent(int minutes, int slot)
    {
        ClaimBankedRewards(isAutoClaim: true);
        Cancel();
        long now = NowMs, end = now + Math.Max(1, minutes) * TimeSpan.MillisecondsPerMinute;
        StartNewEvent(new PushTheTempoWindow(slot > 0 ? 1 : 0, DebugEventIdPrefix + now, now, end, NextStartMs: 0));
    }

    public string DebugStateJson() => LenientJson.Write(State);

    public override void Validate()
    {
        var (midweek, weekend) = (PushTheTempoConfig.Get(0), PushTheTempoConfig.Get(1));
        string[] problems =
        [
            .. PushTheTempoAuthoring.CheckSlot(midweek),
            .. PushTheTempoAuthoring.CheckSlot(weekend),
            .. PushTheTempoAuthoring.CheckPair(midweek, weekend, NowMs),
            .. HasEvent && !IsDebugEvent
                ? PushTheTempoAuthoring.ValidateProducts(State.RoundProductIds, $"event '{EventId}' (slot {Slot + 1})")
                : [],
        ];
        foreach (string problem in problems) Log.Warning($"{LogTag} {problem}");
    }

    protected override void OnStateLoaded()
    {
        HasPendingClaimReveal &= HasBankedRewards;
        m_spinWaits = false;
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(isMigrated);

    protected override int CountOwed() => BankedRewardCount;

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        RollPendingPaidSpins();
        if (IsUnsettled && !m_screenOpen && (IsEnded || AreAllTilesWon)) SettleEvent(expired: !AreAllTilesWon);

        // The program may have ended between the claim and the close of its popup.
        if (HasUnseenResults && !HasBankedRewards && !HasPendingClaimReveal) StartNextEvent();
    }

    protected override void BeginDueRound()
    {
        if (!HasEvent && !HasPendingClaimReveal && FindJoinableWindow() is { HasWindow: true } window) StartNewEvent(window);
    }

    /// <summary>The menu shows what was won, and its minutes begin then.</summary>
    protected override void SettleWhileOff()
    {
        HasPendingClaimReveal = false; // the flow that would end it finds nothing to show
        ClaimBankedRewards(isAutoClaim: true);
    }

    static PushTheTempoWindow Earlier(PushTheTempoWindow first, PushTheTempoWindow second) =>
        second.HasWindow && (!first.HasWindow || second.StartMs < first.StartMs) ? second : first;

    PushTheTempoWindow FindJoinableWindow()
    {
        var chosen = PushTheTempoWindow.None;
        foreach (var slot in PushTheTempoConfig.Slots)
        {
            var window = slot.GetWindow(NowMs);
            if (window.IsActiveAt(NowMs) && PlayerLevel >= slot.UnlockLevel
                && Config.Get(slot.LastCompletedIdKey, "") != window.EventId)
                chosen = Earlier(chosen, window);
        }

        return chosen;
    }

    void StartNewEvent(PushTheTempoWindow window)
    {
        var config = PushTheTempoConfig.Get(window.Slot);
        bool shuffle = config.ShuffleTiles && config.Tiles.Count > 1;
        var board = config.Tiles.Select(static tile => tile?.Clone() ?? new());
        Begin(new PushTheTempoState
        {
            EventId = window.EventId,
            Slot = window.Slot,
            StartMs = NowMs,
            WindowStartMs = window.StartMs,
            EndMs = window.EndMs,
            Board = [.. shuffle ? board.OrderBy(static _ => Rng.Shared.Range(0, int.MaxValue)) : board],
            RoundProductIds = [.. config.RoundProductIds],
            BoardShuffled = shuffle,
            DeliveredGrantIds = State.DeliveredGrantIds,
        });
        RollPendingPaidSpins();
    }

    void SettleEvent(bool expired)
    {
        State.Settled = true;
        State.PresentedCount = SpinCount;
        Save();
        m_reports.Settled(expired);
        if (!HasBankedRewards) MoveOn();
        RaiseChanged();
    }

    void MoveOn()
    {
        ClearEvent();
        Tick();
    }

    /// <summary>Ends the event for good: its window is not joined again.</summary>
    void ClearEvent()
    {
        if (HasEvent) Config.Set(PushTheTempoConfig.Get(Slot).LastCompletedIdKey, EventId, ConfigFlags.Synced);
        State = new PushTheTempoState { DeliveredGrantIds = State.DeliveredGrantIds };
        Save();
    }

    /// <summary>
    /// A spin draws from the board that the player sees, so its prize is drawn at the tap. The board hands it out; without that
    /// board the shop does.
    /// </summary>
    PurchaseGoods? GoodsOf(string productId) =>
        CanPurchaseSpin ? ShopProductRegistrar.GoodsOf([], [Tiles[ResolveNextTileIndex()].ToShopReward()]) : null;

    bool TakePurchase(PurchaseDelivery delivery)
    {
        bool isBoardThere = IsUnsettled && RemainingTileCount > 0 && delivery.MayBelongTo(EventId);
        if (!isBoardThere && delivery.Goods is { Companions.Count: > 0 }) return false;
        OnSpinPurchaseGranted(delivery.ProductId, delivery);
        return true;
    }

    /// <returns>-1 if the board doesn't have it any more.</returns>
    int FindPrize(PurchaseGoods? goods)
    {
        var prizes = ShopProductRegistrar.FromRecord(goods?.Companions);
        return Enumerable.Range(0, TileCount)
            .FirstOrDefault(index => IsDrawable(index) && prizes.Contains(Tiles[index].ToReward()), -1);
    }

    bool IsDrawable(int index) => Tiles[index].IsValid && !IsTileWon(index);

    /// <summary>At least one tile must be left.</summary>
    int ResolveNextTileIndex()
    {
        if (!HasWeightedTile)
            Log.Warning($"{LogTag} every remaining tile has weight 0 at spin {NextSpinStage} — drawing uniformly.");
        long[] weights = GetNextSpinWeights();
        long roll = Rng.Shared.Below(weights.Sum());
        return Array.FindIndex(weights, weight => (roll -= weight) < 0);
    }

    /// <returns>False for a repeated delivery.</returns>
    bool RememberDelivery(string? grantId)
    {
        if (string.IsNullOrEmpty(grantId)) return true;
        if (State.DeliveredGrantIds.Contains(grantId)) return false;
        State.DeliveredGrantIds = [.. State.DeliveredGrantIds.Append(grantId).TakeLast(RememberedDeliveries)];
        return true;
    }

    void CommitSpin(bool isFree, string? productId, PurchaseGoods? goods = null)
    {
        int drawn = FindPrize(goods);
        State.WonTileIndices.Add(drawn >= 0 ? drawn : ResolveNextTileIndex());
        State.FreeSpinUsed |= isFree;
        Save();
        m_reports.Spun(isFree, productId);
    }

    void CarryOrphanedPurchase(string? productId, PurchaseDelivery? delivery, string reason)
    {
        PendingPaidSpins++;
        Save();
        Log.Warning($"{LogTag} purchase of '{productId}' arrived with no board to roll on ({reason}) — "
            + $"carried to the next event ({PendingPaidSpins} pending).");
        m_reports.Carried(productId, delivery, reason);
    }

    void RollPendingPaidSpins()
    {
        int rolled = IsUnsettled && PendingPaidSpins > 0 ? Math.Min(PendingPaidSpins, RemainingTileCount) : 0;
        if (rolled == 0) return;
        PendingPaidSpins -= rolled;
        for (int i = 0; i < rolled; i++) CommitSpin(isFree: false, "carried");
        Log.Message($"{LogTag} {rolled} carried paid spin(s) rolled on event '{EventId}'.");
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
        if (rewards.Count > 0) EconomyService.Instance.Grant(rewards, transaction);
        State.ClaimedCount = end;
        State.PresentedCount = Math.Max(State.PresentedCount, end);
        Save();
        m_reports.Claimed(sourceId, isAutoClaim, rewards, tileIndices);
        RaiseChanged();
    }

    void Cancel()
    {
        HasPendingClaimReveal = false;
        if (IsUnsettled) m_reports.Cancelled();
        ClearEvent();
    }
}
