using System.Diagnostics.CodeAnalysis;
using System.Text.Json;
using System.Text.Json.Serialization;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;

namespace DorvoBrumo.Backend;

/// <summary>The device's copy of the server's storefront, for the main thread only.</summary>
public sealed class BackendShop
{
    public const string CacheKey = "shop_cache";

    const string SeenKeyPrefix = "shop_seen_ms_";

    static readonly TimeSpan s_maxAge = TimeSpan.FromMinutes(30);

    readonly Action<string> m_log;
    readonly ShopPurchaseLinks m_links = new();
    readonly UnconfirmedPurchases m_unconfirmed = new();
    GetShopResponseDto? m_shop;
    Task? m_refresh;

    /// <summary>A fetch is applied only if nothing newer has begun or arrived since it started.</summary>
    int m_generation;

    public BackendShop(Action<string> log)
    {
        m_log = log;
        LoadCache();
    }

    /// <summary>The offers may look different now.</summary>
    public event Action? Changed;

    /// <summary>Called with the products that the store must know.</summary>
    public static Action<IReadOnlyList<string>>? ProductsNeeded { get; set; }

    /// <summary>Supplies the device values that offer conditions ask for by name, such as the player's level.</summary>
    public static Func<string, int?>? DeviceValueProvider { get; set; }

    /// <summary>Takes the campaign segment, the storefront's key and version, and the offers' ids, count and tags.</summary>
    public static Action<string, string, string, string, int, string>? ShopShownReporter { get; set; }

    /// <summary>Empty unless the player came through a campaign.</summary>
    public static string CampaignSegment => BackendService.Instance.Attribution.LastAttribution?.Segment ?? "";

    public bool HasShop => m_shop != null;

    public string? ShopVersion => m_shop?.ShopVersion;

    public string? KnownShopVersion => ShopVersion;

    public string? StorefrontKey => m_shop?.StorefrontKey;

    public DateTime LastFetchUtc { get; private set; }

    public DateTime LastPushAppliedUtc { get; private set; }

    public DateTime RefreshAfterUtc { get; private set; }

    public bool IsStale => !HasShop || BackendClock.UtcNow >= RefreshAfterUtc || BackendClock.UtcNow - LastFetchUtc > s_maxAge;

    /// <summary>
    /// All offers, with the purchases that the server hasn't confirmed counted in. The list is replaced, never changed.
    /// </summary>
    public IReadOnlyList<ShopOfferDto> Offers { get; private set; } = [];

    /// <summary>Reading this starts the expiry timer of offers that are seen for the first time.</summary>
    public IReadOnlyList<ShopOfferDto> Visible => [.. Offers.Where(IsVisible)];

    public IReadOnlyList<string> KnownSkus =>
        [.. Offers.SelectMany(static offer => offer.Steps ?? [])
            .Select(static step => step?.Sku ?? "").Where(static sku => sku.Length > 0).Distinct()];

    public static bool Passes(ConditionDto? condition) => condition == null || condition.Node switch
    {
        "and" => condition.Children?.TrueForAll(Passes) ?? true,
        "or" => condition.Children is not { Count: > 0 } || condition.Children.Exists(Passes),
        "requirement" => Passes(condition.Requirement),
        _ => false,
    };

    public static bool Passes(RequirementDto? requirement)
    {
        if (requirement == null) return true;
        return DeviceValue(requirement.Item) is { } value && requirement.Op switch
        {
            "Eq" => value == requirement.Value,
            "Lt" => value < requirement.Value,
            "Lte" => value <= requirement.Value,
            "Gt" => value > requirement.Value,
            "Gte" => value >= requirement.Value,
            _ => false,
        };
    }

    public static int? DeviceValue(string item) => item switch
    {
        "ConsecutiveFailCount" => MonetizationCounters.ConsecutiveFails,
        "ShopOpenCount" => MonetizationCounters.ShopOpens,
        "GoldSpentCount" => MonetizationCounters.GoldSpent,
        "LevelSuccessCount" => MonetizationCounters.LevelsWon,
        "SessionCount" => MonetizationCounters.Sessions,
        "LastFailedLevel" => MonetizationCounters.LastFailedLevel,
        _ => AskProvider(item),
    };

    public static void ReportShown(IReadOnlyList<ShopOfferDto>? shown)
    {
        shown ??= [];
        var shop = BackendService.Instance.Shop;
        ShopShownReporter?.Invoke(
            CampaignSegment, shop?.StorefrontKey ?? "", shop?.ShopVersion ?? "",
            string.Join(',', shown.Select(static offer => offer.OfferId)),
            shown.Count, string.Join(',', shown.SelectMany(static offer => offer.Tags ?? [])));
    }

    /// <summary>Never fails. Unless it is forced, it joins a fetch that is under way.</summary>
    public Task Refresh(GameHubConnection? hub, bool force)
    {
        if (hub is not { IsConnected: true }) return Task.CompletedTask;
        if (!force && m_refresh is { IsCompleted: false }) return m_refresh;
        return m_refresh = RefreshCore(hub, ++m_generation);
    }

    /// <summary>A push without content only names the newest version.</summary>
    public void OnPushed(GetShopResponseDto? pushed, GameHubConnection? hub)
    {
        if (pushed is { NotModified: true }) OnVersionPushed(pushed, hub);
        else Apply(pushed);
    }

    public void Apply(GetShopResponseDto? shop)
    {
        if (shop == null) return;
        m_generation++;
        if (!shop.NotModified) LastPushAppliedUtc = BackendClock.UtcNow;
        Take(shop);
    }

    /// <summary>Null for an offer that doesn't expire, or was never seen.</summary>
    public DateTime? ExpiresAtUtc(ShopOfferDto? offer) =>
        offer is { ExpiresAfterSeconds: > 0 } && FirstSeen(offer) is > 0 and var seen
        ? DateTime.UnixEpoch.AddMilliseconds(seen).AddSeconds(offer.ExpiresAfterSeconds)
        : null;

    public bool IsExpired(ShopOfferDto? offer) => BackendClock.UtcNow >= ExpiresAtUtc(offer);

    /// <summary>Records the link from product to offer. Null if the step can't be bought now.</summary>
    public ShopStepDto? BeginPurchase(ShopOfferDto? offer, int stepIndex, string? storefrontKey, string? shopVersion)
    {
        if (offer == null || !Passes(offer.Condition) || IsExpired(offer) || offer.IsSoldOut()) return null;
        if (offer.Steps?.ElementAtOrDefault(stepIndex) is not { Sku.Length: > 0 } step) return null;
        m_links.Add(offer, stepIndex, storefrontKey ?? StorefrontKey, shopVersion ?? ShopVersion, purchaseGuid: null);
        return step;
    }

    public bool TryPeekPending(string? productId, [NotNullWhen(true)] out Pending? pending)
    {
        pending = m_links.Find(productId);
        return pending != null;
    }

    public bool TryTakePending(string? productId, [NotNullWhen(true)] out Pending? pending)
    {
        if (!TryPeekPending(productId, out pending)) return false;
        CancelPurchase(productId);
        return true;
    }

    public void AttachPurchaseGuid(string productId, string purchaseGuid) => m_links.AttachPurchaseGuid(productId, purchaseGuid);

    public void CancelPurchase(string? productId) => m_links.Remove(productId);

    /// <summary>The product's link, or a new one to the first offer that sells it; visible offers come first.</summary>
    public bool TryLinkRecoveredPurchase(string? productId, [NotNullWhen(true)] out Pending? pending)
    {
        if (TryPeekPending(productId, out pending) || string.IsNullOrEmpty(productId)) return pending != null;
        foreach (var offer in Visible.Concat(Offers))
        {
            int index = offer.Steps?.FindIndex(step => step?.Sku == productId) ?? -1;
            if (index < 0) continue;
            pending = m_links.Add(offer, index, StorefrontKey, ShopVersion, Guid.NewGuid().ToString("N"));
            return true;
        }

        return false;
    }

    public int UnconfirmedPurchases(string? offerId, string? resetKey) => m_unconfirmed.Count(offerId, resetKey);

    public void NoteUnconfirmedPurchase(string? clientPurchaseId, string? offerId, string? resetKey)
    {
        if (string.IsNullOrEmpty(clientPurchaseId) || string.IsNullOrEmpty(offerId)) return;
        if (!m_unconfirmed.TryAdd(clientPurchaseId, offerId, resetKey)) return;
        RebuildView();
        Listeners.Notify(Changed);
    }

    /// <summary>Sends the records to the server, and applies the storefront that comes with the answer.</summary>
    public async Task<CallResult<SaveIAPRecordsResponseDto>?> SaveRecordsAsync(GameHubConnection hub, SaveIAPRecordsDto dto)
    {
        dto.KnownShopVersion = KnownShopVersion;
        var result = await hub.SaveIAPRecords(dto);
        var records = dto.Records ?? [];
        var storefront = result?.Value1?.Shop;
        if (result?.Value1 != null) LogSavedRecords(records, storefront);
        if (result is { Success: true }) ApplySaveResponse(records, storefront);
        return result;
    }

    /// <summary>The server has saved the records, and may have sent the storefront that counts them.</summary>
    public void ApplySaveResponse(List<IAPRecord> records, GetShopResponseDto? shop)
    {
        m_generation++;
        bool isConfirmed = m_unconfirmed.Remove(records);
        if (shop != null) Take(shop);
        if (!isConfirmed || shop is { NotModified: false }) return;
        RebuildView();
        Listeners.Notify(Changed);
    }

    static int? AskProvider(string item)
    {
        try { return DeviceValueProvider?.Invoke(item); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    static string SeenKey(ShopOfferDto offer) => $"{SeenKeyPrefix}{offer.OfferId}|{offer.ResetKey}";

    /// <summary>Unix milliseconds, or 0. A stamp under the keys of older versions, which held seconds, is carried over.</summary>
    static long FirstSeen(ShopOfferDto offer)
    {
        long seen = Config.Get(SeenKey(offer), 0L);
        if (seen > 0) return seen;
        seen = Config.Get($"shop_seen_v2_{offer.OfferId}|{offer.ResetKey}", 0L, ConfigFlags.NoSync) * 1000;
        if (seen <= 0) seen = Config.Get($"shop_seen_{offer.OfferId}_{offer.ResetKey}", 0L, ConfigFlags.NoSync) * 1000;
        if (seen > 0) Config.Set(SeenKey(offer), seen, ConfigFlags.NoSync);
        return seen;
    }

    static void EnsureFirstSeen(ShopOfferDto offer)
    {
        if (FirstSeen(offer) <= 0) Config.Set(SeenKey(offer), TimeUtility.UnixMilliseconds, ConfigFlags.NoSync);
    }

    static DateTime? RefreshTimeOf(GetShopResponseDto shop) =>
        shop.RefreshAfterEpochSeconds < 1 ? null : DateTime.UnixEpoch.AddSeconds(shop.RefreshAfterEpochSeconds);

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

            if (m_generation == generation) Take(shop);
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

    void Take(GetShopResponseDto shop)
    {
        MarkFetched(shop);
        if (shop.NotModified)
        {
            m_log($"Shop unchanged: version={shop.ShopVersion} (nothing sent)");
            // Another account may be played now, whose own purchases count.
            RebuildView();
            ProductsNeeded?.Invoke(KnownSkus);
            return;
        }

        m_shop = shop;
        RebuildView();
        m_log($"Shop applied: storefront={shop.StorefrontKey} offers={shop.Offers?.Count ?? 0}");
        // Before anybody hears of it: a listener that throws must not cost the next start its storefront.
        ShopPurchaseState.Write(CacheKey, JsonSerializer.Serialize(shop));
        foreach (var offer in Offers.Where(static offer => Passes(offer.Condition))) EnsureFirstSeen(offer);
        ProductsNeeded?.Invoke(KnownSkus);
        Listeners.Notify(Changed);
    }

    void LogSavedRecords(List<IAPRecord> records, GetShopResponseDto? storefront)
    {
        var sent = records.Select(record => $"{record.ClientPurchaseId}→{record.ShopOfferId}@{record.ShopStorefrontKey}");
        string shop = storefront switch
        {
            null => "none",
            { NotModified: true } => $"NotModified v{storefront.ShopVersion}",
            _ => $"full storefront={storefront.StorefrontKey} offers={storefront.Offers?.Count ?? 0} v{storefront.ShopVersion}",
        };
        m_log($"[IAP] SaveIAPRecords answered: {records.Count} record(s) [{string.Join(", ", sent)}], shop {shop}");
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
        try { shop = JsonSerializer.Deserialize<GetShopResponseDto>(text); }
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

    bool IsVisible(ShopOfferDto offer)
    {
        if (!Passes(offer.Condition)) return false;
        EnsureFirstSeen(offer);
        return !IsExpired(offer) && !offer.IsSoldOut();
    }

    void RebuildView() =>
        Offers = [.. (m_shop?.Offers ?? []).Where(static offer => offer != null).Select(WithUnconfirmedPurchases)];

    ShopOfferDto WithUnconfirmedPurchases(ShopOfferDto offer) =>
        offer.WithPurchases(UnconfirmedPurchases(offer.OfferId, offer.ResetKey));

    /// <summary>One step of an offer as it was when its purchase began.</summary>
    public sealed class Pending
    {
        [JsonPropertyName("offer")] public string OfferId { get; set; } = "";

        [JsonPropertyName("storefront")] public string? StorefrontKey { get; set; }

        [JsonPropertyName("step")] public int Step { get; set; }

        [JsonPropertyName("reset")] public string ResetKey { get; set; } = "";

        [JsonPropertyName("product")] public string ProductId { get; set; } = "";

        [JsonPropertyName("version")] public string? ShopVersion { get; set; }

        [JsonPropertyName("tags")] public List<string>? Tags { get; set; }

        [JsonPropertyName("rewards")] public List<ShopRewardDto> Rewards { get; set; } = [];

        [JsonPropertyName("purchases")] public int PurchasesBefore { get; set; }

        [JsonPropertyName("max")] public int MaxPurchases { get; set; }

        [JsonPropertyName("price_usd_cents")] public int PriceUsdCents { get; set; }

        [JsonPropertyName("guid")] public string? PurchaseGuid { get; set; }

        [JsonPropertyName("at")] public long StartedAtUnix { get; set; }
    }
}
