using Core.Analytics;
using Core.Analytics.Offers;
using Core.Economy;
using Core.Shop;
using Core.Shop.Data;
using DorvoBrumo.IAP;
using static Core.LiveOps.StatusText;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>
/// A short sale of several packages, of which the player buys one, or all in one purchase. A purchase or the end of its time
/// starts a cooldown. Every purchase is paid once, whether its offer is still on record or not; the catalogue's rows pay nothing.
/// When an offer starts, and with which goods, is up to the derived service.
/// </summary>
public abstract class ChoiceOfferService<TSelf, TState>(ChoiceOfferKind kind, uint stateFlags = ConfigFlags.Synced)
    : TimedRoundService<TSelf, TState>(kind.OfferType, kind.StateKey, kind.LogTag, stateFlags), ILiveOpsOffer
    where TSelf : ChoiceOfferService<TSelf, TState>
    where TState : ChoiceOfferState, new()
{
    readonly OfferViewReport m_screenView = new(), m_resultsView = new();

    string? m_purchaseHoldProductId;

    public ChoiceOfferKind Kind { get; } = kind;

    public override bool HasActiveEvent => State.IsLive(NowMs);

    public bool IsCoolingDown => TimeUtility.LeftOfPause(State.CooldownUntilMs, LongestCooldownMs) > 0;

    public long CooldownUntilMs => State.CooldownUntilMs;

    public bool AutoShown => HasEvent && State.AutoShown;

    public bool NeedsAutoShow => HasActiveEvent && !State.AutoShown;

    /// <summary>The goods of the offer on record, else those that the next one would sell.</summary>
    public ChoiceOfferGoods Goods => HasEvent ? State.Goods : NextGoods;

    public bool HasSellableContent => NextGoods.IsSellable;

    public virtual bool CanTriggerNow =>
        IsUnlocked && !HasEvent && !IsCoolingDown && HasSellableContent && !LiveOpsSessionPhase.IsInitial;

    public ChoiceOfferPurchaseOutcome LastPurchaseOutcome { get; private set; } = ChoiceOfferPurchaseOutcome.NoEvent;

    public string LastPurchaseProductId { get; private set; } = "";

    public bool Purchased => HasEvent && State.Purchased;

    public string PurchasedProductId => Purchased ? State.PurchasedProductId : "";

    public bool HasPendingReveal => HasEvent && State.RevealPending;

    /// <summary>
    /// A hold counts only while a store purchase is in progress, so one that is never released can't keep the offer for ever.
    /// </summary>
    public bool HasPurchaseHold => m_purchaseHoldProductId != null && IAPService.Instance.IsPurchaseInFlight;

    public OfferContext LastSettledContext { get; private set; }

    public OfferContext AnalyticsContext =>
        HasEvent ? new(Kind.OfferType, EventId, Goods.BuyAllProductId) : new(Kind.OfferType, null);

    /// <summary>The packages and Buy All.</summary>
    public int CardCount => Goods.Packages.Count + 1;

    public string DebugPackages => string.Concat(Goods.Packages.Select(static (package, i) => $"{i + 1}: {package.ProductId} → "
        + string.Join(", ", package.ToShopRewards().Select(static reward => $"{reward.Amount}× {reward.Type}")) + "\n"))
        + "all: " + Goods.BuyAllProductId;

    protected abstract ChoiceOfferGoods NextGoods { get; }

    protected abstract long DurationMs { get; }

    protected abstract long CooldownMs { get; }

    protected virtual long LongestCooldownMs => CooldownMs;

    protected virtual OfferCustomParams StartedCustom => OfferCustomParams.Create()
        .Add("trigger_level", State.TriggerLevel).Add("trigger_count", State.TriggerCount)
        .Add("duration_ms", State.EndMs - StartMs)
        .Add("debug", EventId.StartsWith(Kind.DebugEventIdPrefix, StringComparison.Ordinal));

    /// <summary>The end of a status line; null if there is neither an offer nor a cooldown.</summary>
    protected string? RecordStatus => HasEvent
        ? $" | offer {EventId} ends {FormatUtc(State.EndMs)} ({RemainingMs / TimeSpan.MillisecondsPerMinute} min left), "
            + $"auto-shown {YesOrNo(AutoShown)}, bought {(Purchased ? PurchasedProductId : "no")}, "
            + $"settled {YesOrNo(State.Settled)}, reveal {(HasPendingReveal ? "pending" : "none")}"
        : IsCoolingDown ? " | no offer: cooling down until " + FormatUtc(CooldownUntilMs) : null;

    OfferCustomParams LifecycleCustom => OfferCustomParams.Create()
        .Add("auto_shown", State.AutoShown).Add("purchased", State.Purchased).Add("trigger_count", State.TriggerCount);

    public ShopManifestEntry? FindManifestEntry(string? productId) =>
        ShopProductRegistrar.RowsOf(Kind.Seller).Find(row => row.ProductId == productId);

    public override void OnCreate()
    {
        base.OnCreate();
        ShopProductRegistrar.Join(Kind.Seller, delivery => OnPurchaseGranted(delivery.ProductId ?? "", delivery), RewardsFor);
    }

    public override double CalculatePriorityScore() => LiveOpsButtonPriority.Score(HasEvent ? State.EndMs - StartMs : DurationMs);

    public virtual void MarkAutoShown()
    {
        if (!HasEvent || State.AutoShown) return;
        State.AutoShown = true;
        Save();
    }

    /// <summary>Keeps the offer on record past its end, until the store has answered.</summary>
    public void BeginPurchaseHold(string productId)
    {
        if (HasEvent && productId.Length > 0) m_purchaseHoldProductId = productId;
    }

    public void EndPurchaseHold()
    {
        m_purchaseHoldProductId = null;
        Tick();
    }

    /// <summary>What a delivery of the product would pay now.</summary>
    public List<ShopReward> RewardsFor(string productId) =>
        State.Goods.RewardsFor(productId) is { Count: > 0 } pinned ? pinned : ConfiguredRewardsFor(productId);

    public bool WasRecorded(string? productId) =>
        LastPurchaseOutcome == ChoiceOfferPurchaseOutcome.Recorded && LastPurchaseProductId == productId;

    /// <returns>Whether it was recorded on the offer.</returns>
    /// <inheritdoc cref="GrantUnmatchedReceipt" path="/exception"/>
    public bool OnPurchaseGranted(string productId, PurchaseDelivery? delivery)
    {
        if (FindManifestEntry(productId) == null)
        {
            Warn($"purchase of '{productId}' is not an {Kind.Flag} SKU — not recorded.");
            return false;
        }

        string? receipt = ReceiptIdOf(delivery);
        if (m_purchaseHoldProductId == productId) m_purchaseHoldProductId = null;
        if (State.RecentGrants.HasReceipt(receipt))
        {
            if (PurchasedProductId != productId) WarnPaidRecently(productId);
            return false;
        }

        var outcome = State.RecordPurchase(NowMs, productId, CooldownMs);
        (LastPurchaseOutcome, LastPurchaseProductId) = (outcome, productId);
        if (outcome == ChoiceOfferPurchaseOutcome.Recorded)
        {
            GrantRecordedPurchase(productId, delivery);
            return true;
        }

        if (receipt == null && PurchasedProductId == productId) return false;
        if (delivery is { IsRestore: false }) SendPurchaseRefused(productId, delivery, outcome);
        GrantUnmatchedReceipt(productId, delivery);
        return false;
    }

    public List<Reward> GetPendingRevealRewards() => HasPendingReveal ? Reward.Aggregate(State.GrantedRewards) : [];

    public void ConsumeReveal()
    {
        if (!State.RevealPending) return;
        State.RevealPending = false;
        SaveTickAndNotify();
    }

    public OfferCustomParams PackageCustom(string productId) =>
        OfferCustomParams.Create().Add("package", Goods.PackageLabelFor(productId));

    public void NotifyScreenOpened(OpenCause cause)
    {
        if (!HasEvent || m_screenView.IsOpen) return;
        var context = AnalyticsContext;
        m_screenView.Opened(context, AutoShown ? OfferViewReport.Main : OfferViewReport.Intro,
            OfferCustomParams.Create().Add("purchased", Purchased).Add("remaining_ms", RemainingMs));
        var cards = Goods.Packages.Select(static package => package.ProductId).Append(Goods.BuyAllProductId);
        foreach (var (slot, product) in cards.Index())
        {
            OfferAnalytics.SendShown(
                context.WithOfferId(NoneIfEmpty(product)), "popup", OfferTriggers.Of(cause), slot, CardCount,
                PackageCustom(product));
        }
    }

    /// <param name="triedProductId">What the player last tried to buy in this showing.</param>
    public void NotifyScreenClosed(string? triedProductId)
    {
        m_screenView.Closed(OfferCustomParams.Create().Add("purchased", Purchased || WasRecorded(triedProductId)));
        Tick();
    }

    public void NotifyResultsOpened() => m_resultsView.Opened(
        HasEvent ? AnalyticsContext : LastSettledContext, OfferViewReport.Results, PackageCustom(PurchasedProductId));

    public void NotifyResultsClosed() => m_resultsView.Closed();

    public string DebugStateJson() => LiveOpsJson.WriteIndented(State);

    /// <summary>Starts an offer in spite of a cooldown; below one minute it lasts as long as the settings say.</summary>
    public virtual bool DebugTriggerNow(int minutes)
    {
        if ((HasEvent ? "an offer is already on record — end or reset it first." : DebugTriggerRefusal()) is { } refusal)
        {
            Warn(refusal);
            return false;
        }

        State.CooldownUntilMs = 0;
        StartOffer(minutes > 0 ? minutes * TimeSpan.MillisecondsPerMinute : DurationMs, isManual: true);
        return true;
    }

    public virtual void DebugResetEvent()
    {
        if (HasEvent && !State.SettledEventSent) SendSettled("cancelled", LifecycleCustom);
        State = new TState();
        SaveTickAndNotify();
    }

    public void DebugSkipCooldown()
    {
        if (CooldownUntilMs == 0) return;
        State.CooldownUntilMs = 0;
        SaveTickAndNotify();
    }

    public void DebugSimulatePurchase(string productId)
    {
        if (FindManifestEntry(productId) is { } entry)
            ShopProductRegistrar.Grant(
                entry, PurchaseDelivery.Simulated(productId, Kind.OfferType, NoneIfEmpty(EventId), productId));
        else Warn($"no {Kind.Flag} manifest entry for '{productId}' — nothing to simulate.");
    }

    protected override void OnStateLoaded()
    {
        State.Packages.RemoveAll(static package => package == null);

        // A record that has lost its goods sells those of the settings, so that what is shown is also what is paid.
        if (HasEvent && State.Packages.Count == 0) State.Packages = [.. NextGoods.Packages];
        if (HasEvent && State.BuyAllProductId.Length == 0) State.BuyAllProductId = NextGoods.BuyAllProductId;
        BackfillAnalytics();
    }

    protected override void TickLifecycle()
    {
        if (HasEvent && HasPurchaseHold) return;
        if (IsEnded && State.Settle(NowMs, CooldownMs)) OnExpired();
        if (!State.CanClear) return;

        var previous = State;
        State = new TState();
        State.CarryOver(previous);
        Save();
        RaiseChanged();
    }

    protected void StartOffer(long durationMs, bool isManual = false)
    {
        long now = NowMs;
        var goods = NextGoods;
        OnStarting(isManual);
        State.Start((isManual ? Kind.DebugEventIdPrefix : Kind.EventIdPrefix) + now, now, durationMs, goods, PlayerLevel);
        State.AnalyticsStartSent = true;
        Save();
        OfferAnalytics.SendStarted(AnalyticsContext, StartedCustom);
        RaiseChanged();
    }

    /// <summary>Called before a new offer is written into the state, so that a derived service can add its own data.</summary>
    protected virtual void OnStarting(bool isManual) { }

    /// <summary>By the settings, for a product that the offer on record doesn't sell.</summary>
    protected virtual List<ShopReward> ConfiguredRewardsFor(string productId) => NextGoods.RewardsFor(productId);

    protected virtual OfferCustomParams PurchasedCustom(string productId) =>
        PackageCustom(productId).Add("after_expiry", IsEnded).Add("reward_count", State.GrantedRewards.Count);

    /// <summary>Why not even the options panel can start an offer; null if it can.</summary>
    protected abstract string? DebugTriggerRefusal();

    protected static string DescribeSource(bool hasDoc, bool hasTuning) =>
        hasDoc ? " | document" : hasTuning ? " | tuning asset" : " | baked defaults";

    protected void Warn(string message) => Log.Warning($"{Kind.LogTag} {message}");

    static string? NoneIfEmpty(string text) => text.Length > 0 ? text : null;

    static string FailureReason(ChoiceOfferPurchaseOutcome outcome) => outcome switch
    {
        ChoiceOfferPurchaseOutcome.AlreadyPurchased => "already_purchased",
        ChoiceOfferPurchaseOutcome.NoEvent => "no_active_instance",
        ChoiceOfferPurchaseOutcome.UnknownProduct => "unknown_product",
        _ => outcome.ToString(),
    };

    /// <summary>Null if nothing distinguishes this payment from another one for the same product.</summary>
    static string? ReceiptIdOf(PurchaseDelivery? delivery) =>
        delivery is { TransactionId.Length: > 0 } ? delivery.TransactionId
        : delivery is { IsSimulated: true } ? delivery.GrantId : null;

    void GrantRecordedPurchase(string productId, PurchaseDelivery? delivery)
    {
        using (GlobalSave.BeginStep())
        {
            // Timed rewards start when the reveal has shown them.
            using (TimedRewards.DeferActivation()) State.PurchaseGrantId = GrantRewards(State.GrantedRewards, productId, delivery);
            (State.PurchaseGuid, State.SettledEventSent) = (delivery?.PurchaseGuid, true);
            Save();
        }

        SendPurchased(productId, delivery);
        TickAndNotify();
    }

    /// <summary>No reveal follows, so timed rewards start at once.</summary>
    /// <exception cref="InvalidOperationException">
    /// No package sells it. It then counts as not delivered, and is tried again.
    /// </exception>
    void GrantUnmatchedReceipt(string productId, PurchaseDelivery? delivery)
    {
        if (ReceiptIdOf(delivery) == null && State.RecentGrants.WasRecentlyGranted(productId, NowMs))
        {
            WarnPaidRecently(productId);
            return;
        }

        if (RewardsFor(productId) is not { Count: > 0 } rewards)
        {
            if (delivery is { ListsRewards: true }) return;
            throw new InvalidOperationException(
                $"{Kind.LogTag} purchase of '{productId}' has no offer on record and no package sells it — nothing granted.");
        }

        string source = State.Goods.RewardsFor(productId).Count > 0
            ? "the running offer's pinned package" : "the effective config's package";
        Warn($"purchase of '{productId}' could not be matched to the running offer — granting {source} directly.");
        using var step = GlobalSave.BeginStep();
        GrantRewards(rewards, productId, delivery);
        Save();
    }

    /// <returns>The grant id that they were paid under.</returns>
    string? GrantRewards(List<ShopReward> rewards, string productId, PurchaseDelivery? delivery)
    {
        var transaction = ShopProductRegistrar.TransactionFor(productId, delivery);
        EconomyService.Instance.Grant(Reward.ToRewards(rewards), transaction);
        State.RecentGrants.Remember(productId, NowMs, receiptId: ReceiptIdOf(delivery));
        return transaction.GrantId;
    }

    void WarnPaidRecently(string productId) => Warn(
        $"purchase of '{productId}' was already paid out recently — "
        + "treating it as a re-delivered confirmation and granting nothing.");

    /// <summary>Fills in the analytics state of a record saved by a build that didn't report starts.</summary>
    void BackfillAnalytics()
    {
        if (!HasEvent || State.AnalyticsStartSent) return;
        State.AnalyticsStartSent = true;
        State.SettledEventSent |= State.Settled;
        Save();
        if (!State.Settled) OfferAnalytics.SendStarted(AnalyticsContext, StartedCustom.Add("migrated", true));
    }

    void OnExpired()
    {
        var (wasExpiredSent, wasSettledSent) = (State.ExpiredEventSent, State.SettledEventSent);
        State.ExpiredEventSent = State.SettledEventSent = true;
        Save();
        if (!wasExpiredSent) OfferAnalytics.SendExpired(AnalyticsContext, LifecycleCustom);
        if (!wasSettledSent) SendSettled("expired", LifecycleCustom);
        RaiseChanged();
    }

    void SendPurchased(string productId, PurchaseDelivery? delivery)
    {
        var custom = PurchasedCustom(productId);
        OfferAnalytics.SendPurchased(AnalyticsContext.WithOfferId(productId), delivery, stepNumber: null,
            OfferItems.FromShopRewards(State.GrantedRewards), custom);
        SendSettled("purchased", custom);
    }

    void SendPurchaseRefused(string productId, PurchaseDelivery delivery, ChoiceOfferPurchaseOutcome outcome) =>
        OfferAnalytics.SendPurchaseFailed(AnalyticsContext.WithOfferId(productId), delivery.PurchaseGuid, productId, "validation",
            FailureReason(outcome), PackageCustom(productId));

    void SendSettled(string reason, OfferCustomParams custom) =>
        OfferAnalytics.SendSettled(LastSettledContext = AnalyticsContext, reason, pendingRewardCount: 0, custom);
}

/// <summary>The names under which a choice offer is known.</summary>
/// <param name="Name">In the log, such as "DorvoChoiceOffer".</param>
/// <param name="Title">The name of its products in warnings, such as "Dorvo Choice".</param>
/// <param name="OfferType">In analytics, and the beginning of its saved state's key.</param>
/// <param name="EventIdPrefix">An offer's id is this plus its start time.</param>
public sealed record ChoiceOfferKind(string Name, string Title, string OfferType, string EventIdPrefix, ShopOfferKind Seller)
{
    public string LogTag { get; } = $"[{Name}]";

    public string StateKey => OfferType + "_state";

    public string DebugEventIdPrefix => EventIdPrefix + "debug_";

    /// <summary>The flag of its rows in the catalogue.</summary>
    public string Flag => "Is" + Name;
}
