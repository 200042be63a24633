using System.Globalization;
using Core.Shop.Data;
using DorvoBrumo.Ads;
using DorvoBrumo.Backend;
using DorvoBrumo.Backend.Save;
using Engine.Drawing;

namespace Core.Economy;

/// <summary>
/// Keeps what the player owns. Everything that the game gives or takes passes through here, is saved at once and reported:
/// counted resources live in variables, all others are handed to their registered handlers.
/// </summary>
public sealed class EconomyService : Service<EconomyService>, IPlayerSaveReloadable
{
    const string MigrationFlagPrefix = "economy_migrated_";

    static readonly CurrencyEntry s_noEntry = new();

    [Authored] CurrencyEntry[] m_currencies = [];

    /// <summary>Names and icons of the resources that have no balance here, such as lives.</summary>
    [Authored] CurrencyEntry[] m_uncounted = [];

    readonly Dictionary<GameResourceType, CurrencyEntry> m_byType = [];
    readonly Dictionary<GameResourceType, IResourceApplier> m_appliers = [];
    readonly GrantRing m_paidGrants = new();
    NoAdsApplier? m_noAdsApplier;
    PreLevelUnlimitedApplier? m_preLevelUnlimitedApplier;

    /// <summary>Something of this kind was granted or spent, or the whole save was replaced.</summary>
    public event Action<GameResourceType>? Changed;

    /// <summary>What a listener changes is saved together with what was given.</summary>
    public event Action<Reward, EconomyTransaction>? Given;

    /// <summary>What a listener changes is saved together with what was taken.</summary>
    public event Action<Reward, EconomyTransaction>? Taken;

    public override void OnCreate()
    {
        base.OnCreate();
        BuildLookup();
        MigrateOldBalances();
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        m_noAdsApplier = NoAdsApplier.Register(this);
        m_preLevelUnlimitedApplier = PreLevelUnlimitedApplier.Register(this);
    }

    public override void OnUpdate()
    {
        m_noAdsApplier?.Tick(this);
        m_preLevelUnlimitedApplier?.Tick(this);
    }

    public void OnPlayerSaveReset()
    {
        m_paidGrants.Reload();
        foreach (var currency in m_currencies) Listeners.Notify(Changed, currency.Type);
    }

    public bool HasCurrency(GameResourceType type) => m_byType.ContainsKey(type);

    public bool HasBalance(GameResourceType type) => GetDefinition(type).Balance != null;

    /// <summary>The resource has a variable or a handler, so it can be granted and taken.</summary>
    public bool IsRegistered(GameResourceType type) => HasBalance(type) || m_appliers.ContainsKey(type);

    /// <summary>An entry without a balance if the resource isn't counted.</summary>
    public CurrencyEntry GetDefinition(GameResourceType type)
    {
        if (m_byType.TryGetValue(type, out var currency)) return currency;
        foreach (var entry in m_uncounted)
        {
            if (entry.Type == type) return entry;
        }

        return s_noEntry;
    }

    public Sprite? GetIcon(GameResourceType type, IconVariant variant = IconVariant.Normal) =>
        GetDefinition(type).GetIcon(variant);

    public long GetBalance(GameResourceType type)
    {
        var balance = GetDefinition(type).Balance;
        return balance != null ? balance.Value : 0;
    }

    public bool WasPaid(string? grantId) => grantId != null && m_paidGrants.Contains(grantId);

    public bool CanSpend(GameResourceType type, long amount) => amount <= 0 || GetBalance(type) >= amount;

    public void RegisterApplier(GameResourceType type, IResourceApplier? applier)
    {
        if (applier == null) return;
        if (m_appliers.TryGetValue(type, out var old) && old != applier)
            Log.Warning($"[EconomyService] Replacing the applier for {type} ({old.GetType().Name} -> {applier.GetType().Name}).");
        m_appliers[type] = applier;
    }

    /// <summary>Does nothing if another applier has replaced it.</summary>
    public void UnregisterApplier(GameResourceType type, IResourceApplier applier)
    {
        if (m_appliers.GetValueOrDefault(type) == applier) m_appliers.Remove(type);
    }

    public GrantResult Grant(GameResourceType type, long amount, EconomyTransaction transaction) =>
        Grant([new Reward(type, amount)], transaction);

    /// <summary>Pays the rewards, unless the transaction's grant id has been paid before.</summary>
    public GrantResult Grant(IEnumerable<Reward>? rewards, EconomyTransaction transaction)
    {
        ArgumentNullException.ThrowIfNull(transaction);
        var requested = Reward.Aggregate(rewards);
        if (requested.Count == 0) return GrantResult.Nothing;

        string id = EnsureGrantId(transaction);
        var change = IsPaid(id, transaction)
            ? new EconomyChange(IsIncome: true, requested, [], ChangeReasons.Duplicate)
            : Give(requested, transaction);
        Settle(change, transaction);
        Report(change, MakeEvent(change, transaction));
        return new GrantResult(change.IsComplete, change.Reason, id, Emitted: true);
    }

    public SpendResult TrySpend(GameResourceType type, long amount, EconomyTransaction transaction) =>
        TrySpend([new Reward(type, amount)], transaction);

    /// <summary>Takes all costs, or none if a balance is too low. Not idempotent: two calls charge twice.</summary>
    public SpendResult TrySpend(IEnumerable<Reward>? costs, EconomyTransaction transaction)
    {
        ArgumentNullException.ThrowIfNull(transaction);
        var requested = Reward.Aggregate(costs);
        if (requested.Count == 0) return SpendResult.NothingToPay;
        if (!CanPay(requested)) return SpendResult.Failed;

        string id = EnsureGrantId(transaction);
        var change = Take(requested, transaction);
        Settle(change, transaction);
        Report(change, MakeEvent(change, transaction));
        return new SpendResult(Success: true, change.IsComplete, change.Reason, id);
    }

    /// <summary>
    /// Takes the price and grants the goods for it, once for each grant id. False if the player can't pay, or if no handler
    /// accepts the price or the goods; then nothing has changed.
    /// </summary>
    public bool TryPurchase(
        GameResourceType costType, long cost, IEnumerable<Reward>? goods, EconomyTransaction transaction, out GrantResult income)
    {
        ArgumentNullException.ThrowIfNull(transaction);
        income = GrantResult.Nothing;
        var price = Reward.Aggregate([new Reward(costType, cost)]);
        var wanted = Reward.Aggregate(goods);
        string id = EnsureGrantId(transaction);
        if (price.Count == 0 || (wanted.Count > 0 && m_paidGrants.Contains(id)))
        {
            income = Grant(wanted, transaction.Clone());
            return true;
        }

        if (!IsRegistered(costType) || !wanted.TrueForAll(good => IsRegistered(good.Type)) || !CanPay(price)) return false;

        var paid = Take(price, transaction);
        var spending = MakeEvent(paid, transaction);
        var given = Give(wanted, transaction);
        if (wanted.Count > 0 && given.Done.Count == 0)
        {
            // Lives can be full, or switched off: nothing is charged if nothing can be granted.
            foreach (var (type, amount) in paid.Done) ApplyDelta(type, amount, transaction);
            m_paidGrants.Remove(id);
            return false;
        }

        Settle(paid, transaction);
        Settle(given, transaction);
        Report(paid, spending);
        if (wanted.Count == 0) return true;
        Report(given, MakeEvent(given, transaction));
        income = new GrantResult(given.IsComplete, given.Reason, id, Emitted: true);
        return true;
    }

    void BuildLookup()
    {
        m_byType.Clear();
        foreach (var currency in m_currencies)
        {
            if (!m_byType.TryAdd(currency.Type, currency))
                Log.Warning($"[EconomyService] Duplicate currency entry for {currency.Type}; keeping the first.");
            else if (currency.Balance == null)
                Log.Warning($"[EconomyService] Currency entry {currency.Type} has no balance variable; its balance will read 0.");
        }
    }

    void MigrateOldBalances()
    {
        var migrated = new List<Reward>();
        foreach (var currency in m_currencies)
        {
            string flag = MigrationFlagPrefix + currency.Type;
            if (currency.Balance == null || currency.LegacyConfigKey == "" || Config.Get(flag, false)) continue;
            // Without an old value the present one stays.
            if (Config.TryGet(currency.LegacyConfigKey, out int old))
            {
                currency.Balance.Value = old;
                if (old > 0) migrated.Add(new Reward(currency.Type, old));
            }

            Config.Set(flag, true);
        }

        GlobalSave.SaveToDisk();
        if (migrated.Count == 0) return;
        var transaction = EconomyTransaction.For("migration", PaymentMethod.Auto).WithGrant(GrantIds.New()).WithGameGuid(null);
        TalvenAnalytics.SendEvent(MakeEvent(new EconomyChange(IsIncome: true, migrated, migrated, Reason: null), transaction));
    }

    static string EnsureGrantId(EconomyTransaction transaction)
    {
        if (string.IsNullOrEmpty(transaction.GrantId)) transaction.GrantId = GrantIds.New();
        return transaction.GrantId;
    }

    bool IsPaid(string grantId, EconomyTransaction transaction)
    {
        if (!m_paidGrants.Contains(grantId)) return false;
        Log.Warning($"[EconomyService] Grant {grantId} ({transaction.Source}) was already applied; not paying it again.");
        return true;
    }

    /// <summary>Checks counted resources only; the others are up to their appliers.</summary>
    bool CanPay(List<Reward> costs) => costs.TrueForAll(cost => !HasBalance(cost.Type) || CanSpend(cost.Type, cost.Amount));

    EconomyChange Give(List<Reward> rewards, EconomyTransaction transaction)
    {
        var change = Apply(isIncome: true, rewards, transaction);
        if (rewards.Count > 0) m_paidGrants.Add(transaction.GrantId!);
        return change;
    }

    EconomyChange Take(List<Reward> costs, EconomyTransaction transaction)
    {
        transaction.Restore = false;
        return Apply(isIncome: false, costs, transaction);
    }

    EconomyChange Apply(bool isIncome, List<Reward> requested, EconomyTransaction transaction)
    {
        var done = new List<Reward>(requested.Count);
        string? reason = null;
        foreach (var (type, amount) in requested)
        {
            var result = ApplyDelta(type, isIncome ? amount : -amount, transaction);
            if (result.AppliedAmount != amount) reason = ChangeReasons.Merge(reason, result.Reason ?? ChangeReasons.Clamped);
            if (result.AppliedAmount > 0) done.Add(new Reward(type, result.AppliedAmount));
        }

        return new EconomyChange(isIncome, requested, done, reason);
    }

    ApplyResult ApplyDelta(GameResourceType type, long delta, EconomyTransaction transaction)
    {
        var balance = GetDefinition(type).Balance;
        if (balance != null) return ApplyToBalance(balance, delta);
        if (m_appliers.TryGetValue(type, out var applier))
        {
            try { return applier.Apply(type, delta, transaction); }
            catch (Exception exception)
            {
                Log.Exception(exception);
                return ApplyResult.None(ChangeReasons.Unregistered);
            }
        }

        Log.Warning($"[EconomyService] No balance or applier registered for {type}; cannot change it by {delta}.");
        return ApplyResult.None(ChangeReasons.Unregistered);
    }

    static ApplyResult ApplyToBalance(IntVariable balance, long delta)
    {
        long before = balance.Value;
        long after = (long)Int128.Clamp((Int128)before + delta, 0, int.MaxValue);
        balance.Value = (int)after;
        long applied = Math.Abs(after - before);
        return new ApplyResult(applied, applied == Math.Abs(delta) ? null : ChangeReasons.Clamped);
    }

    /// <summary>Finishes a change: tells of it, and saves everything.</summary>
    void Settle(EconomyChange change, EconomyTransaction transaction)
    {
        foreach (var part in change.Done)
        {
            if (part.Type == GameResourceType.Coin && !change.IsIncome)
                MonetizationCounters.BumpGoldSpent((int)Math.Min(part.Amount, int.MaxValue));
            Listeners.Notify(change.IsIncome ? Given : Taken, part, transaction);
        }

        LogChange(change, transaction);
        GlobalSave.SaveToDisk();
    }

    /// <summary>Support answers "Where have my coins gone?" from these lines.</summary>
    void LogChange(EconomyChange change, EconomyTransaction transaction)
    {
        string sign = change.IsIncome ? "+" : "-";
        var parts = change.Done.Select(part => $"{sign}{part.Amount} {part.Type}").DefaultIfEmpty("nothing");
        string source = transaction.SourceId == null ? $"{transaction.Source}" : $"{transaction.Source} {transaction.SourceId}";
        Log.Message($"[EconomyService] {source}: {string.Join(", ", parts)}"
            + (change.IsComplete ? "" : $" ({change.Reason})") + $"; {GetBalance(GameResourceType.Coin)} coins");
    }

    /// <summary>Captures the current balances, so that the event can be sent later.</summary>
    static EconomyLedgerAnalyticsEvent? MakeEvent(EconomyChange change, EconomyTransaction transaction)
    {
        try
        {
            string? gameGuid = transaction.GameGuid ?? (transaction.AutoGameGuid ? CurrentAttempt.Id : null);
            EconomyLedgerAnalyticsEvent evt = change.IsIncome
                ? new IncomeAnalyticsEvent(change, transaction, gameGuid)
                : new SpendingAnalyticsEvent(change, transaction, gameGuid);
            evt.FreezeBalances();
            return evt;
        }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    void Report(EconomyChange change, EconomyLedgerAnalyticsEvent? evt)
    {
        TalvenAnalytics.SendEvent(evt);
        foreach (var (type, amount) in change.Done) ReportToAdNetwork(type, change.IsIncome ? amount : -amount);
        foreach (var (type, _) in change.Requested) Listeners.Notify(Changed, type);
    }

    static void ReportToAdNetwork(GameResourceType type, long signedAmount)
    {
        string kind = type switch
        {
            GameResourceType.Coin => "COINS",
            GameResourceType.DartToken => "TOKENS",
            GameResourceType.Life => "ENERGY",
            _ => "OTHER",
        };
        Log.Guard(() => AppLovinMaxService.TrackGameEvent(
            "virtual_resource_transaction", "value", signedAmount.ToString(CultureInfo.InvariantCulture), "resource_type", kind));
    }
}

/// <summary>A resource that is counted: where its balance is kept, and how it is shown.</summary>
public sealed class CurrencyEntry
{
    [Authored] public GameResourceType Type { get; set; }

    [Authored] public string DisplayName { get; set; } = "";

    public string NameKey => DisplayName.TrimStart('@');

    [Authored] public IntVariable? Balance { get; set; }

    /// <summary>The setting in which older versions kept the balance, if they did.</summary>
    [Authored] public string LegacyConfigKey { get; set; } = "";

    [Authored] public Sprite? Icon { get; set; }

    [Authored] public Sprite? SmallIcon { get; set; }

    [Authored] public Sprite? OutlinedIcon { get; set; }

    /// <summary>The normal icon stands in for a missing one.</summary>
    public Sprite? GetIcon(IconVariant variant)
    {
        var icon = variant switch
        {
            IconVariant.Outlined => OutlinedIcon,
            IconVariant.Small => SmallIcon,
            _ => Icon,
        };
        return icon != null ? icon : Icon;
    }
}

/// <summary>A completed grant or spend.</summary>
/// <param name="IsIncome">A grant, not a spend.</param>
/// <param name="Requested">What was asked for, one entry for each type.</param>
/// <param name="Done">What was given or taken of it.</param>
/// <param name="Reason">Why that is less than requested; null if it isn't.</param>
sealed record EconomyChange(bool IsIncome, List<Reward> Requested, List<Reward> Done, string? Reason)
{
    public bool IsComplete => Reason == null;
}

/// <summary>The result of a grant.</summary>
/// <param name="Applied">The player got all of it.</param>
/// <param name="AppliedReason">Why not: one of <see cref="ChangeReasons"/>, or a reason of the applier's own.</param>
/// <param name="GrantId">The id under which it counts as paid.</param>
/// <param name="Emitted">An analytics event was sent.</param>
public readonly record struct GrantResult(bool Applied, string? AppliedReason, string? GrantId, bool Emitted)
{
    /// <summary>There was nothing to grant.</summary>
    public static GrantResult Nothing => default;
}

/// <summary>The result of a spend.</summary>
/// <param name="Success">The player could pay and did.</param>
/// <param name="Applied">All of it was taken; an applier may take less.</param>
/// <param name="AppliedReason">Why not.</param>
/// <param name="GrantId">Links the spend to the grant that it paid for.</param>
public readonly record struct SpendResult(bool Success, bool Applied, string? AppliedReason, string? GrantId)
{
    public static SpendResult NothingToPay => new(Success: true, Applied: true, null, null);

    public static SpendResult Failed => default;
}

public enum IconVariant
{
    Normal = 0,
    Small = 1,
    Outlined = 2,
}
