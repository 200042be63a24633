using System.Text.Json;
using System.Text.Json.Serialization;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>
/// The device's copy of the server's storefront. It changes on the main thread only: what arrives on another one is posted there.
/// </summary>
public sealed partial class BackendShop
{
    public const string CacheKey = "shop_cache";

    static readonly TimeSpan s_maxAge = TimeSpan.FromMinutes(30);

    /// <summary>Whatever can arrive must be kept too: conditions in conditions, and numbers that JSON has no sign for.</summary>
    static readonly JsonSerializerOptions s_cacheFormat =
        new() { MaxDepth = 2000, NumberHandling = JsonNumberHandling.AllowNamedFloatingPointLiterals };

    readonly SynchronizationContext? m_main;
    readonly Action<string> m_log;
    GetShopResponseDto? m_shop;
    Task? m_refresh;

    /// <summary>A fetch is applied only if nothing newer has begun or arrived since it started.</summary>
    int m_generation;

    static BackendShop() => FreshStart.Add(static () => (ShopShownReporter, ProductsNeeded) = (null, null));

    public BackendShop(SynchronizationContext? mainThread, Action<string>? log = null)
    {
        (m_main, m_log) = (mainThread, log ?? (static _ => { }));
        m_unconfirmed = LoadUnconfirmed();
        LoadCache();
    }

    /// <summary>The offers may look different now.</summary>
    public event Action? Changed;

    /// <summary>Called with the products that the store must know.</summary>
    public static Action<IReadOnlyList<string>>? ProductsNeeded { get; set; }

    public bool HasShop => m_shop != null;

    public string? ShopVersion => m_shop?.ShopVersion;

    public string? KnownShopVersion => ShopVersion;

    public string? StorefrontKey => m_shop?.StorefrontKey;

    public DateTime LastFetchUtc { get; private set; }

    public DateTime LastPushAppliedUtc { get; private set; }

    public DateTime RefreshAfterUtc { get; private set; }

    public bool IsStale => !HasShop || BackendClock.UtcNow >= RefreshAfterUtc
        || (BackendClock.UtcNow - LastFetchUtc).Duration() > s_maxAge;

    bool IsOnMain => m_main == null || SynchronizationContext.Current == m_main || MainThread.IsCurrent;

    /// <summary>Never fails. Unless it is forced, it joins a fetch that is under way.</summary>
    public Task Refresh(GameHubConnection? hub, bool force)
    {
        if (!IsOnMain)
        {
            var started = new TaskCompletionSource<Task>();
            OnMain(() => started.SetResult(Refresh(hub, force)));
            return started.Task.Unwrap();
        }

        if (hub is not { IsConnected: true }) return Task.CompletedTask;
        if (!force && m_refresh is { IsCompleted: false }) return m_refresh;
        return m_refresh = RefreshCore(hub, ++m_generation);
    }

    /// <summary>Called on a thread of the hub client. A push without content only names the newest version.</summary>
    public void OnPushed(GetShopResponseDto? pushed, GameHubConnection? hub)
    {
        if (pushed is { NotModified: true }) OnMain(() => OnVersionPushed(pushed, hub));
        else Apply(pushed);
    }

    public void Apply(GetShopResponseDto? shop)
    {
        if (shop == null) return;
        OnMain(() =>
        {
            m_generation++;
            if (!shop.NotModified) LastPushAppliedUtc = BackendClock.UtcNow;
            ApplyOnMain(shop);
        });
    }

    static DateTime? RefreshTimeOf(GetShopResponseDto shop) =>
        shop.RefreshAfterEpochSeconds < 1 ? null : DateTime.UnixEpoch.AddSeconds(shop.RefreshAfterEpochSeconds);

    void OnMain(Action step)
    {
        if (IsOnMain) step();
        else m_main!.Post(_ => step(), null);
    }

    async Task RefreshCore(GameHubConnection hub, int generation)
    {
        try
        {
            var result = await hub.GetShop(new GetShopDto { KnownVersion = ShopVersion });
            if (result is not { Success: true, Value1: { } shop })
            {
                m_log("Shop fetch failed: " + (result?.Message ?? "no response"));
                return;
            }

            OnMain(() =>
            {
                if (m_generation == generation) ApplyOnMain(shop);
            });
        }
        catch (Exception exception) { m_log("Shop fetch threw: " + exception.Message); }
    }

    void OnVersionPushed(GetShopResponseDto pushed, GameHubConnection? hub)
    {
        LastPushAppliedUtc = BackendClock.UtcNow;
        if (pushed.ShopVersion == ShopVersion)
        {
            MarkFetched(pushed);
            m_log($"Shop push: version {pushed.ShopVersion} already held — nothing fetched.");
            return;
        }

        m_log($"Shop push: version {pushed.ShopVersion} differs from {ShopVersion ?? "none"} — fetching.");
        _ = Refresh(hub, force: true);
    }

    void ApplyOnMain(GetShopResponseDto shop)
    {
        MarkFetched(shop);
        if (shop.NotModified)
        {
            m_log($"Shop unchanged: version={shop.ShopVersion} (nothing sent)");
            ProductsNeeded?.Invoke(KnownSkus);
            return;
        }

        m_shop = shop;
        RebuildView();
        m_log($"Shop applied: storefront={shop.StorefrontKey} offers={shop.Offers?.Count ?? 0}");
        // Before anybody hears of it: a listener that throws must not cost the next start its storefront.
        ShopPurchaseState.Write(CacheKey, JsonSerializer.Serialize(shop, s_cacheFormat));
        foreach (var offer in Offers.Where(static offer => Passes(offer.Condition))) EnsureFirstSeen(offer);
        ProductsNeeded?.Invoke(KnownSkus);
        Changed?.Invoke();
    }

    void MarkFetched(GetShopResponseDto shop)
    {
        LastFetchUtc = BackendClock.UtcNow;
        RefreshAfterUtc = RefreshTimeOf(shop) ?? LastFetchUtc + s_maxAge;
    }

    /// <summary>A cached storefront is shown at once, but marked as stale.</summary>
    void LoadCache()
    {
        string text = ShopPurchaseState.Read(CacheKey);
        if (text.Length == 0) return;
        GetShopResponseDto? shop;
        try { shop = JsonSerializer.Deserialize<GetShopResponseDto>(text, s_cacheFormat); }
        catch (JsonException) { shop = null; }

        if (string.IsNullOrEmpty(shop?.ShopVersion))
        {
            ShopPurchaseState.Write(CacheKey, "");
            return;
        }

        (m_shop, RefreshAfterUtc) = (shop, RefreshTimeOf(shop) ?? DateTime.MinValue);
        RebuildView();
        m_log($"Shop restored from cache: storefront={shop.StorefrontKey} offers={shop.Offers?.Count ?? 0} "
            + $"version={shop.ShopVersion}");
    }
}
