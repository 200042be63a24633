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
/// starts a cooldown. The shop pays what was sold, whether its offer is still on record or not.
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

    public bool IsCoolingDown => NowMs < State.CooldownUntilMs;

    public long CooldownUntilMs => State.CooldownUntilMs;

    public bool AutoShown => HasEvent && State.IntroShown;

    public bool NeedsAutoShow => HasActiveEvent && !State.IntroShown;

    /// <summary>The goods of the offer on record, else those that the next one would sell.</summary>
    public ChoiceOfferGoods Goods => HasEvent ? State.Goods : NextGoods;

    public bool HasSellableContent => NextGoods.IsSellable;

    public virtual bool CanTriggerNow =>
        IsUnlocked && !HasEvent && !IsCoolingDown && HasSellableContent && MayBeginRound;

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
        .Add("auto_shown", State.IntroShown).Add("purchased", State.Purchased).Add("trigger_count", State.TriggerCount);

    public ShopManifestEntry? FindManifestEntry(string? productId) =>
        ShopProductRegistrar.RowsOf(Kind.Seller).Find(row => row.ProductId == productId);

    public override void OnCreate()
    {
        base.OnCreate();
        ShopProductRegistrar.Join(
            Kind.Seller, GoodsOf, delivery => OnPurchaseGranted(delivery.ProductId ?? "", delivery), revealsTime: true);
    }

    public override double CalculatePriorityScore() => ScoreByLength(DurationMs);

    public virtual void MarkAutoShown() => MarkIntroduced();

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

    /// <summary>What the product sells now: on the offer on record, or else on the next.</summary>
    public virtual List<ShopReward> RewardsFor(string productId) =>
        State.Goods.RewardsFor(productId) is { Count: > 0 } pinned ? pinned : NextGoods.RewardsFor(productId);

    public bool WasRecorded(string? productId) =>
        LastPurchaseOutcome == ChoiceOfferPurchaseOutcome.Recorded && LastPurchaseProductId == productId;

    /// <summary>Only records the purchase; the shop pays what was sold.</summary>
    /// <returns>Whether it was recorded on the offer.</returns>
    public bool OnPurchaseGranted(string productId, PurchaseDelivery? delivery)
    {
        if (FindManifestEntry(productId) == null)
        {
            Warn($"purchase of '{productId}' is not an {Kind.Flag} SKU — not recorded.");
            return false;
        }

        if (m_purchaseHoldProductId == productId) m_purchaseHoldProductId = null;
        var outcome = delivery?.MayBelongTo(EventId) == false
            ? ChoiceOfferPurchaseOutcome.NoEvent
            : State.RecordPurchase(NowMs, productId, CooldownMs);
        (LastPurchaseOutcome, LastPurchaseProductId) = (outcome, productId);
        if (outcome != ChoiceOfferPurchaseOutcome.Recorded)
        {
            if (delivery is { IsRestore: false }) SendPurchaseRefused(productId, delivery, outcome);
            return false;
        }

        State.PurchaseGuid = delivery?.PurchaseGuid;
        State.PurchaseGrantId = delivery?.GrantId;
        State.SettledEventSent = true;
        Save();
        SendPurchased(productId, delivery);
        TickAndNotify();
        return true;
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

    public string DebugStateJson() => LenientJson.WriteIndented(State);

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
        // A record that has lost its goods sells those of the settings, so that what is shown is also what is paid.
        if (HasEvent && State.Packages.Count == 0) State.Packages = [.. NextGoods.Packages];
        if (HasEvent && State.BuyAllProductId.Length == 0) State.BuyAllProductId = NextGoods.BuyAllProductId;
        if (!State.AnalyticsStartSent) State.SettledEventSent |= State.Settled;
    }

    protected override void ReportStarted(bool isMigrated)
    {
        if (!State.Settled) OfferAnalytics.SendStarted(AnalyticsContext, StartedCustom.AddIfTrue("migrated", isMigrated));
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
        Begin(State);
    }

    /// <summary>Called before a new offer is written into the state, so that a derived service can add its own data.</summary>
    protected virtual void OnStarting(bool isManual) { }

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

    PurchaseGoods? GoodsOf(string productId) =>
        RewardsFor(productId) is { Count: > 0 } rewards ? ShopProductRegistrar.GoodsOf(rewards) : null;

    void OnExpired()
    {
        var (wasExpiredSent, wasSettledSent) = (State.ExpiredEventSent, State.SettledEventSent);
        State.ExpiredEventSent = true;
        State.SettledEventSent = true;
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
