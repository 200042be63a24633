/*
 * Resolves the welcome offer's settings from the remote document and a local one through a cache.
 * The local one comes from RewardConfig if that is set, otherwise from the shop catalogue.
 */
using Core.Shop;
using Core.Shop.Data;
using Engine.Loop;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>The welcome offer's settings as they are now.</summary>
public static class WelcomeOfferConfig
{
    static readonly LiveOpsSettingsCache<WelcomeOfferBundleDto, WelcomeOfferSettings> s_cache =
        new(WelcomeOfferBundle.Document, static (remote, local) => WelcomeOfferSettings.Resolve(remote, local, IsKnownProduct));

    static readonly DebugWindow s_debugWindow = new("welcome_offer");

    /// <summary>
    /// Kept after the first successful build and dropped on a fresh start. A missing row isn't
    /// remembered, so the catalogue is searched again at the next read.
    /// </summary>
    static WelcomeOfferBundleDto? s_catalogueDocument;

    static WelcomeOfferConfig() => FreshStart.Add(static () => s_catalogueDocument = null);

    public static WelcomeOfferRewardConfig? RewardConfig { get; set; }

    /// <summary>
    /// A RewardConfig wins even if its Document is null; the catalogue isn't consulted then.
    /// </summary>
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

    /// <summary>
    /// In milliseconds: 48 hours give 172,800,000, and a debug duration of 5 minutes gives 300,000.
    /// </summary>
    public static long DurationMs => s_debugWindow.UseDebugDuration
        ? s_debugWindow.DebugDurationMinutes * TimeSpan.MillisecondsPerMinute
        : Settings.DurationHours * TimeSpan.MillisecondsPerHour;

    public static ShopManifestEntry? FindDefaultEntry() =>
        ShopProductRegistrar.Rows.Find(static row => row.IsWelcomeOffer && row.ProductId.Length > 0);

    public static bool IsKnownProduct(string productId) => ShopProductRegistrar.FindRow(productId) is { IsWelcomeOffer: true };
}
