using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>Which offers the player sees: by their conditions, their limits, and the time since they were first seen.</summary>
public sealed partial class BackendShop
{
    /// <summary>Supplies the device values that offer conditions ask for by name, such as the player's level.</summary>
    public static Func<string, int?>? DeviceValueProvider { get; set; }

    /// <summary>Takes the campaign segment, the storefront's key and version, and the offers' ids, count and tags.</summary>
    public static Action<string, string, string, string, int, string>? ShopShownReporter { get; set; }

    /// <summary>Empty unless the player came through a campaign.</summary>
    public static string CampaignSegment => BackendService.Instance.LastAttribution?.Segment ?? "";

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

    /// <summary>Null for an offer that doesn't expire, or was never seen.</summary>
    public DateTime? ExpiresAtUtc(ShopOfferDto? offer) =>
        offer is { ExpiresAfterSeconds: > 0 } && FirstSeen(offer) is > 0 and var seen
        ? DateTime.UnixEpoch.AddMilliseconds(seen).AddSeconds(offer.ExpiresAfterSeconds)
        : null;

    public bool IsExpired(ShopOfferDto? offer) => BackendClock.UtcNow >= ExpiresAtUtc(offer);

    static bool MaxPurchasesReached(ShopOfferDto offer) => offer.MaxPurchases >= 1 && offer.Purchases >= offer.MaxPurchases;

    static int? AskProvider(string item)
    {
        try { return DeviceValueProvider?.Invoke(item); }
        catch (Exception exception)
        {
            Log.Exception(exception);
            return null;
        }
    }

    static string SeenKey(ShopOfferDto offer) => $"shop_seen_ms_{offer.OfferId}|{offer.ResetKey}";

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

    bool IsVisible(ShopOfferDto offer)
    {
        if (!Passes(offer.Condition)) return false;
        EnsureFirstSeen(offer);
        return !IsExpired(offer) && !MaxPurchasesReached(offer);
    }

    void RebuildView() =>
        Offers = [.. (m_shop?.Offers ?? []).Where(static offer => offer != null).Select(WithUnconfirmedPurchases)];

    /// <summary>A copy, so that the cache keeps the server's count.</summary>
    ShopOfferDto WithUnconfirmedPurchases(ShopOfferDto offer)
    {
        int count = UnconfirmedPurchases(offer.OfferId, offer.ResetKey);
        if (count == 0) return offer;
        return new ShopOfferDto
        {
            OfferId = offer.OfferId,
            Tags = offer.Tags,
            Steps = offer.Steps,
            ResetKey = offer.ResetKey,
            Purchases = offer.Purchases + count,
            MaxPurchases = offer.MaxPurchases,
            Condition = offer.Condition,
            Custom = offer.Custom,
            ExpiresAfterSeconds = offer.ExpiresAfterSeconds,
        };
    }
}
