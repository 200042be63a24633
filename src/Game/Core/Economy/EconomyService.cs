using Core.Shop.Data;
using DorvoBrumo.Backend.Save;
using Engine.Drawing;

namespace Core.Economy;

/// <summary>
/// Keeps what the player owns. Everything that the game gives or takes passes through here, is saved at once and reported:
/// counted resources live in variables, all others are handed to their registered handlers.
/// </summary>
public sealed partial class EconomyService : Service<EconomyService>, IPlayerSaveReloadable
{
    static readonly CurrencyEntry s_noEntry = new();

    readonly Dictionary<GameResourceType, CurrencyEntry> m_byType = [];
    readonly Dictionary<GameResourceType, IResourceApplier> m_appliers = [];
    readonly GrantRing m_paidGrants = new();

    [Authored] CurrencyEntry[] m_currencies = [];

    /// <summary>Names and icons of the resources that have no balance here, such as lives.</summary>
    [Authored] CurrencyEntry[] m_uncounted = [];

    NoAdsApplier? m_noAdsApplier;
    PreLevelUnlimitedApplier? m_preLevelUnlimitedApplier;

    /// <summary>Something of this kind was granted or spent, or the whole save was replaced.</summary>
    public event Action<GameResourceType>? Changed;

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
        m_paidGrants.Forget();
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
}
