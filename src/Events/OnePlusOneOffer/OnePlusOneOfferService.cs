using Core.Analytics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using static Core.LiveOps.StatusText;

namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>
/// Twin Buckets: on two days a week, rounds of a few hours, called shows, sell a pack that unlocks a free one. A show that was
/// bought stays on record until its free pack is paid and both have been shown.
/// </summary>
public sealed class OnePlusOneOfferService : TimedRoundService<OnePlusOneOfferService, OnePlusOneOfferState>, ILiveOpsOffer
{
    public const string Key = "one_plus_one_offer";
    public const string LogTag = "[OnePlusOneOffer]", StateKey = "one_plus_one_offer_state";

    /// <summary>The number of the free pack in reports and grants; the paid one is 0.</summary>
    public const int FreeStep = 1;

    [Authored] OnePlusOneOfferPackConfig m_packConfig = null!;

    readonly SavedState<OnePlusOneOfferWindowState> m_window = new("one_plus_one_offer_window_state", LogTag);
    readonly OnePlusOneOfferReports m_reports;
    OnePlusOneOfferSchedule? m_schedule;

    public OnePlusOneOfferService() : base(Key, StateKey, LogTag) =>
        m_reports = new OnePlusOneOfferReports(this);

    public override LiveOpsButtonId ButtonId => new("OnePlusOneOffer", LiveOpsButtonGroup.TimedOffer, 9);

    protected override bool IsSwitchedOn => OnePlusOneFeature.Enabled;

    protected override bool ShowsWhatItSettles => true;

    public override int UnlockLevel => OnePlusOneOfferConfig.UnlockLevel;

    public override bool HasActiveEvent => RemainingMs > 0 && !State.Settled;

    public bool NeedsStartIntro => State.HasEvent && !State.Settled && !State.IntroShown;

    public OnePlusOneOfferWindow CurrentWindow => (m_schedule ??= OnePlusOneOfferConfig.GetSchedule()).Resolve(NowMs);

    public OnePlusOneOfferWindowState WindowState => m_window.Value;

    /// <summary>0 while a show is on record.</summary>
    public long NextStartMs =>
        State.HasEvent ? 0 : WindowState.NextOpportunityMs(CurrentWindow, NowMs, OnePlusOneOfferConfig.WindowRules);

    public string ProductId => State.HasEvent ? State.ProductId : m_packConfig.GetVariant(CurrentWindow.Variant)?.ProductId ?? "";

    public IReadOnlyList<ShopReward> PaidRewards => State.PaidRewards;

    public IReadOnlyList<ShopReward> FreeRewards => State.FreeRewards;

    public bool Purchased => State.Purchased;

    public bool FreeClaimed => State.FreeClaimed;

    public bool CanPurchase => HasActiveEvent && !Purchased;

    public bool CanClaimFree => Purchased && !FreeClaimed;

    public bool IsAwaitingFreeClaim => IsEnded && !State.Settled && CanClaimFree;

    public OnePlusOneOfferReveal PendingRevealFlags => State.PendingReveal;

    public bool HasPendingReveal => State.PendingReveal != OnePlusOneOfferReveal.None;

    public OfferContext AnalyticsContext => new(FeatureKey, EventId, ProductId.Length > 0 ? ProductId : null);

    public string DebugStatus =>
        (IsUnlocked ? "unlocked" : $"locked (lvl {PlayerLevel}/{UnlockLevel})") + DescribeWindow() + DescribeLedger()
            + DescribeShow();

    bool LedgerCountsShow => WindowState.Counts(State.Variant, State.WindowStartMs);

    public static ShopManifestEntry? FindManifestEntry(string? productId) =>
        ShopProductRegistrar.FindRow(productId) is { IsOnePlusOneOffer: true } row ? row : null;

    /// <summary>An offer that repeats never removes ads for good.</summary>
    public static List<ShopReward> BuildPaidPackage(ShopManifestEntry? entry)
    {
        var package = LiveOpsRewardDtos.Copy(entry?.Rewards.Where(static reward => reward.Amount > 0));
        if (entry is { RemovesAds: true, RemoveAdsMinutes: > 0 })
            package.Add(new ShopReward { Type = GameResourceType.TimedNoAds, Amount = entry.RemoveAdsMinutes });
        return package;
    }

    public override void OnCreate()
    {
        base.OnCreate();
        ShopProductRegistrar.Join(ShopOfferKind.OnePlusOne, GoodsOf, OnPurchaseGranted, revealsTime: true);
    }

    public override double CalculatePriorityScore() => ScoreByLength(OnePlusOneOfferConfig.WindowRules.CycleMs);

    public IEnumerable<ShopReward>? FindPinnedPaidPackage(string productId) =>
        State.SellsProduct(productId) && PaidRewards.Count > 0 ? PaidRewards : null;

    /// <summary>
    /// Only records the purchase, whose free pack can then be claimed here. The shop pays what was bought, and without a show both
    /// packs.
    /// </summary>
    /// <returns>Whether the purchase was recorded on the show.</returns>
    public bool OnPurchaseGranted(PurchaseDelivery delivery)
    {
        string? product = delivery.ProductId;
        if (FindManifestEntry(product) is not { } entry)
        {
            Log.Warning($"{LogTag} purchase of '{product}' is not an IsOnePlusOneOffer SKU — not recorded.");
            return false;
        }

        if (State.SellsProduct(product) && !Purchased && delivery.MayBelongTo(EventId))
        {
            RecordPurchase(delivery, entry);
            return true;
        }

        ReportUnmatched(delivery);
        if (!State.HasEvent) CreditLateReceipt(product);
        return false;
    }

    /// <summary>The player's claim, before or after the show's end.</summary>
    public bool ClaimFree()
    {
        if (!CanClaimFree) return false;
        GrantFreePackage(byExpiry: false);
        m_reports.Settled("purchased", pendingRewardCount: 0);
        RaiseChanged();
        return true;
    }

    /// <summary>Pays the free pack of a show that is over to a player who left without it.</summary>
    public bool SettleAwaitingFreeClaim()
    {
        if (!IsAwaitingFreeClaim) return false;
        GrantFreePackage(byExpiry: true);
        SettleExpired(pendingRewardCount: 1);
        return true;
    }

    public List<Reward> GetPendingRevealRewards(OnePlusOneOfferReveal flags)
    {
        var paid = flags.HasFlag(OnePlusOneOfferReveal.Paid) ? PaidRewards : [];
        return Reward.Aggregate(paid.Concat(flags.HasFlag(OnePlusOneOfferReveal.Free) ? FreeRewards : []));
    }

    public void ConsumeReveal(OnePlusOneOfferReveal flags)
    {
        if ((State.PendingReveal & flags) == 0) return;
        State.PendingReveal &= ~flags;
        SaveWithLedgerAndTick();
    }

    /// <summary>Also marks the intro as seen.</summary>
    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!State.HasEvent) return;
        string view = IsAwaitingFreeClaim
            ? OfferViewReport.Results
            : NeedsStartIntro ? OfferViewReport.Intro : OfferViewReport.Main;
        m_reports.ScreenOpened(view, cause);
        if (NeedsStartIntro) MarkIntroduced();
    }

    public void NotifyScreenClosed() => m_reports.ScreenClosed();

    public void NotifyResultsOpened() => m_reports.ResultsOpened();

    public void NotifyResultsClosed() => m_reports.ResultsClosed();

    public void DebugResetEvent()
    {
        if (State.HasEvent && !State.Settled) m_reports.Settled("cancelled", pendingRewardCount: CanClaimFree ? 1 : 0);
        State = new OnePlusOneOfferState();
        m_window.Value = new OnePlusOneOfferWindowState();
        DebugRebuildSchedule();
    }

    public void DebugSkipCooldown()
    {
        if (WindowState.CooldownUntilMs == 0) return;
        WindowState.CooldownUntilMs = 0;
        SaveWithLedgerAndTick();
    }

    public void DebugRebuildSchedule()
    {
        m_schedule = null;
        SaveWithLedgerAndTick();
    }

    public void DebugSimulatePurchase()
    {
        if (!State.HasEvent) return;
        if (FindManifestEntry(ProductId) is { } entry)
            ShopProductRegistrar.Grant(entry, PurchaseDelivery.Simulated(ProductId, FeatureKey, EventId, ProductId));
        else Log.Warning($"{LogTag} no IsOnePlusOneOffer manifest entry for '{ProductId}' — nothing to simulate.");
    }

    public override void Validate() => ValidateAuthoring();

    /// <summary>Logs a warning for each mistake in the packs, their rows and the calendar.</summary>
    public void ValidateAuthoring()
    {
        foreach (string problem in OnePlusOneOfferAuthoring.FindProblems(m_packConfig)) Log.Warning($"{LogTag} {problem}");
    }

    protected override void OnStateLoaded()
    {
        m_window.Load();
        if (!State.HasEvent) return;
        if (State.ProductId.Length == 0) State.ProductId = m_packConfig.GetVariant(State.Variant)?.ProductId ?? "";
        if (!Purchased && State.PaidRewards.Count == 0)
        {
            State.PaidRewards = m_packConfig.LegacyPaidPackage(ProductId) ?? BuildPaidPackage(FindManifestEntry(ProductId));
            Save();
        }
    }

    protected override void ReportStarted(bool isMigrated) => m_reports.Started(isMigrated);

    protected override int CountOwed() => CanClaimFree ? 1 : 0;

    protected override void TickLifecycle()
    {
        if (!IsUnlocked) return;
        if (IsEnded && !State.Settled)
        {
            if (ReportExpiredOnce(Purchased)) RaiseChanged();
            if (!CanClaimFree) SettleExpired(pendingRewardCount: 0);
        }

        // The purchase that the store is working on may be this show's.
        if (State.HasEvent && State.Settled && !HasPendingReveal && !IAPService.Instance.IsPurchaseInFlight) ClearEvent();
    }

    protected override void BeginDueRound()
    {
        if (!State.HasEvent && OnePlusOneOfferConfig.AutoStart) BeginDueShow();
    }

    protected override void SettleWhileOff()
    {
        GrantFreePackage(byExpiry: true);
        SettleExpired(pendingRewardCount: 1);
    }

    /// <summary>Derived from the purchase's grant id, so that a redelivery pays no second free pack.</summary>
    static string FreeGrantIdOf(string? purchaseGrantId) =>
        string.IsNullOrEmpty(purchaseGrantId) ? GrantIds.New() : purchaseGrantId + "_free";

    void BeginDueShow()
    {
        var (now, window, rules) = (NowMs, CurrentWindow, OnePlusOneOfferConfig.WindowRules);
        if (WindowState.GetStartBlock(window, now, rules) != OnePlusOneOfferStartBlock.None) return;
        if (m_packConfig.GetVariant(window.Variant) is not { IsValid: true } variant) return;
        if (BuildPaidPackage(FindManifestEntry(variant.ProductId)) is not { Count: > 0 } paid) return;

        WindowState.RecordCycleStart(window);
        m_window.Save();
        Begin(new OnePlusOneOfferState
        {
            EventId = $"opo_{now}",
            StartMs = now,
            EndMs = Math.Min(now + rules.CycleMs, window.EndMs),
            ProductId = variant.ProductId,
            Variant = window.Variant,
            WindowStartMs = window.StartMs,
            CycleIndex = WindowState.CyclesStarted,
            PaidRewards = paid,
            FreeRewards = LiveOpsRewardDtos.Copy(variant.FreeRewards.Where(static reward => reward.Amount > 0)),
        });
    }

    void SettleExpired(int pendingRewardCount)
    {
        State.Settled = true;
        Save();
        m_reports.SettledByExpiry(pendingRewardCount);
        RaiseChanged();
    }

    /// <summary>The cooldown runs from here, not from the show's end.</summary>
    void ClearEvent()
    {
        if (LedgerCountsShow) WindowState.RecordCycleConcluded(Purchased, NowMs, OnePlusOneOfferConfig.WindowRules);
        State = new OnePlusOneOfferState();
        SaveWithLedger();
        RaiseChanged();
    }

    void SaveWithLedger()
    {
        Save();
        m_window.Save();
    }

    void SaveWithLedgerAndTick()
    {
        SaveWithLedger();
        TickAndNotify();
    }

    /// <summary>Both packs of the running show, or else those that its sale day has now.</summary>
    PurchaseGoods? GoodsOf(string productId) =>
        FindPinnedPaidPackage(productId) is { } paid ? ShopProductRegistrar.GoodsOf(paid, FreeRewards)
        : m_packConfig.FindReceiptVariant(productId) is { } variant
            ? ShopProductRegistrar.GoodsOf(BuildPaidPackage(FindManifestEntry(productId)), variant.FreeRewards)
            : null;

    void RecordPurchase(PurchaseDelivery delivery, ShopManifestEntry entry)
    {
        bool hadEnded = IsEnded;
        State.Purchased = true;
        State.PurchaseGuid = delivery.PurchaseGuid;
        State.PurchaseGrantId = delivery.GrantId;
        State.PendingReveal |= OnePlusOneOfferReveal.Paid;
        if (PaidRewards.Count == 0) State.PaidRewards = BuildPaidPackage(entry);
        if (LedgerCountsShow) WindowState.Purchases++;
        if (hadEnded)
        {
            GrantFreePackage(byExpiry: true);
            ReportExpiredOnce(purchased: false);
        }

        m_reports.Bought(delivery, hadEnded);
        if (hadEnded) m_reports.Settled("purchased", pendingRewardCount: 1);
        else m_reports.FreeReached();
        SaveWithLedgerAndTick();
    }

    void GrantFreePackage(bool byExpiry)
    {
        State.FreeGrantId ??= FreeGrantIdOf(State.PurchaseGrantId);

        // Timed rewards start when the reveal has shown them.
        using (TimedRewards.DeferActivation())
        {
            EconomyService.Instance.Grant(
                Reward.Aggregate(FreeRewards), EconomyTransaction.For(EconomySources.Offer(FeatureKey), PaymentMethod.Iap)
                    .WithSourceId(FreeStep).WithOffer(FeatureKey, EventId).WithPurchase(State.PurchaseGuid, ProductId)
                    .WithGrant(State.FreeGrantId));
        }

        State.FreeClaimed = true;
        State.FreeClaimedByExpiry = byExpiry;
        State.Settled = true;
        State.PendingReveal |= OnePlusOneOfferReveal.Free;
        Save();
        m_reports.FreePaid(byExpiry);
    }

    /// <summary>The show that was cleared counts as bought after all, so the window's next one may come.</summary>
    void CreditLateReceipt(string? productId)
    {
        if (WindowState.CyclesStarted < 1 || m_packConfig.GetVariant(WindowState.Variant)?.ProductId != productId) return;
        WindowState.Purchases++;
        WindowState.LastCycleBought = true;
        SaveWithLedgerAndTick();
    }

    bool ReportExpiredOnce(bool purchased)
    {
        if (State.ExpiredEventSent) return false;
        State.ExpiredEventSent = true;
        Save();
        m_reports.Expired(purchased);
        return true;
    }

    void ReportUnmatched(PurchaseDelivery delivery)
    {
        string? product = delivery.ProductId;
        string reason = !State.HasEvent
            ? "no_active_instance"
            : State.SellsProduct(product) ? "already_purchased" : "other_variant";
        if (!State.HasEvent)
        {
            Log.Warning($"{LogTag} purchase of '{product}' arrived with no show on record — "
                + "granting the authored free package directly.");
        }
        else if (!State.SellsProduct(product))
        {
            Log.Warning($"{LogTag} purchase of '{product}' arrived while the show sells '{ProductId}' — "
                + "granting that SKU's free package directly.");
        }

        if (!delivery.IsRestore) m_reports.PurchaseUnmatched(delivery, reason);
    }

    string DescribeWindow() => CurrentWindow is { HasWindow: true } window
        ? $" | {(window.Active ? "window OPEN" : "next window")} v{window.Variant + 1} {FormatUtc(window.StartMs)} → "
            + $"{FormatUtc(window.EndMs)}"
        : " | no sale day configured";

    string DescribeLedger() => WindowState is { HasWindow: true } ledger
        ? $" | ledger v{ledger.Variant + 1}@{FormatUtc(ledger.WindowStartMs)}: shows {ledger.CyclesStarted}/"
            + $"{OnePlusOneOfferConfig.MaxCyclesPerWindow}, purchases {ledger.Purchases}, last bought "
            + $"{YesOrNo(ledger.LastCycleBought)}"
            + (NowMs < ledger.CooldownUntilMs ? ", cooldown until " + FormatUtc(ledger.CooldownUntilMs) : "")
        : "";

    string DescribeShow()
    {
        if (!State.HasEvent)
        {
            var block = WindowState.GetStartBlock(CurrentWindow, NowMs, OnePlusOneOfferConfig.WindowRules);
            return block != OnePlusOneOfferStartBlock.None ? $" | no show: {block}" : " | no show (starts on next tick)";
        }

        return $" | show {EventId} #{State.CycleIndex} sells {ProductId}, ends {FormatUtc(State.EndMs)} "
            + $"({RemainingMs / TimeSpan.MillisecondsPerMinute} min left), bought {YesOrNo(Purchased)}, "
            + $"free {(FreeClaimed ? "taken" : "open")}, settled {YesOrNo(State.Settled)}, reveal {State.PendingReveal}"
            + (IsAwaitingFreeClaim ? ", HELD for the free claim" : "");
    }
}
