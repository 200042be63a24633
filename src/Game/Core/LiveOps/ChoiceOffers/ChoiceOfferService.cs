using Core.Analytics.Offers;
using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps.ChoiceOffers;

/// <summary>
/// A short sale of several packages, of which the player buys one, or all in one purchase. A purchase or the end of its time
/// starts a cooldown. When an offer starts, and with which goods, is up to the derived service.
/// </summary>
public abstract partial class ChoiceOfferService<TSelf, TState>(ChoiceOfferKind kind, uint stateFlags = ConfigFlags.Synced)
    : TimedRoundService<TSelf, TState>(kind.OfferType, kind.StateKey, kind.LogTag, stateFlags)
    where TSelf : ChoiceOfferService<TSelf, TState>
    where TState : ChoiceOfferState, new()
{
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

    protected abstract ChoiceOfferGoods NextGoods { get; }

    protected abstract long DurationMs { get; }

    protected abstract long CooldownMs { get; }

    protected virtual long LongestCooldownMs => CooldownMs;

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

    protected void Warn(string message) => Log.Warning($"{Kind.LogTag} {message}");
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
