using System.Text.Json.Serialization;
using Core.Shop;
using Core.Shop.Data;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>The welcome offer's settings as they are now.</summary>
public static class WelcomeOfferConfig
{
    static readonly LiveOpsSettingsCache<WelcomeOfferBundleDto, WelcomeOfferSettings> s_cache =
        new(WelcomeOfferBundle.Document, static (remote, local) => WelcomeOfferSettings.Resolve(remote, local, IsKnownProduct));

    static readonly DebugWindow s_debugWindow = new("welcome_offer");

    static WelcomeOfferBundleDto? s_catalogueDocument;

    public static WelcomeOfferRewardConfig? RewardConfig { get; set; }

    public static WelcomeOfferBundleDto? LocalDocument => RewardConfig != null ? RewardConfig.Document : CatalogueDocument;

    /// <summary>Built from the offer's first row in the catalogue; null without one.</summary>
    public static WelcomeOfferBundleDto? CatalogueDocument => s_catalogueDocument ??= FindDefaultEntry() is { } row
        ? new()
        {
            ContentVersion = 1,
            ProductId = row.ProductId,
            Rewards = LiveOpsRewardDtos.From(WelcomeOfferSettings.PackageOf(row))
        }
        : null;

    public static WelcomeOfferSettings Settings => s_cache.Get(LocalDocument);

    public static long DurationMs => s_debugWindow.DurationMs ?? Settings.DurationHours * TimeSpan.MillisecondsPerHour;

    public static ShopManifestEntry? FindDefaultEntry() =>
        ShopProductRegistrar.Rows.Find(static row => row.IsWelcomeOffer && row.ProductId.Length > 0);

    public static bool IsKnownProduct(string productId) => ShopProductRegistrar.FindRow(productId) is { IsWelcomeOffer: true };
}

/// <summary>The remote document of the welcome offer.</summary>
public static class WelcomeOfferBundle
{
    public static LiveOpsDocument<WelcomeOfferBundleDto> Document { get; } =
        new("welcome_offer_config", WelcomeOfferService.LogTag);

    public static WelcomeOfferBundleDto? Doc => Document.Doc;

    public static void ClearCache() => Document.ClearCache();
}

/// <summary>The welcome offer's settings as a document; whatever is absent comes from the layer below.</summary>
public sealed class WelcomeOfferBundleDto
{
    [JsonPropertyName("welcome_offer_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("welcome_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("welcome_offer_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("welcome_offer_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("welcome_offer_min_session")] public int? MinSession { get; set; }
    [JsonPropertyName("welcome_offer_duration_hours")] public int? DurationHours { get; set; }
    [JsonPropertyName("welcome_offer_product")] public string? ProductId { get; set; }
    [JsonPropertyName("welcome_offer_rewards")] public List<LiveOpsRewardDto>? Rewards { get; set; }
}
