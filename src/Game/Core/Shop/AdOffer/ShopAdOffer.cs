using System.Globalization;
using Core.LiveOps;
using DorvoBrumo.Backend;
using DorvoBrumo.IAP;
using Engine.Device;
using Engine.Loop;

namespace Core.Shop;

/// <summary>The shop's free tile: a video for one prize drawn by weight, and then a long cooldown.</summary>
public static partial class ShopAdOffer
{
    public const string OfferType = "shop_ad_offer";
    public const string ConfigKey = "shop_ad_offer_config";

    /// <summary>Ticks of UTC, as text.</summary>
    const string LastWatchedKey = "shop_ad_offer_last_watched_utc";

    const double MaxCooldownSeconds = 360_000_000;

    static readonly LiveOpsDocument<ShopAdOfferConfigDto> s_document = new(ConfigKey, "[ShopAdOffer]");

    static ShopAdOffer() => FreshStart.Add(static () =>
    {
        s_document.ClearCache();
        (Changed, s_request) = (null, null);
    });

    public static event Action? Changed;

    public static ShopAdOfferConfigDto? Config => s_document.Doc;

    public static bool IsVisible => Ineligible() == null;

    public static bool IsReady => UtcNow >= NextReadyUtc;

    public static double CooldownSeconds =>
        Math.Min(Config?.CooldownSeconds is >= 0 and var seconds ? seconds : ShopAdOfferConfigDto.DefaultCooldownSeconds,
            MaxCooldownSeconds);

    /// <summary>
    /// When the cooldown ends; the minimum date if no video has been watched, or only in the future, by a clock that was ahead.
    /// </summary>
    public static DateTime NextReadyUtc =>
        long.TryParse(Foundation.Config.Get(LastWatchedKey, ""), CultureInfo.InvariantCulture, out long ticks)
        && ticks > 0 && ticks <= UtcNow.Ticks
            ? new DateTime(ticks, DateTimeKind.Utc).AddSeconds(CooldownSeconds)
            : DateTime.MinValue;

    public static TimeSpan TimeLeft => IsReady ? TimeSpan.Zero : NextReadyUtc - UtcNow;

    static DateTime UtcNow => Time.UtcNow.UtcDateTime;

    /// <summary>Why the player doesn't see the offer, as an analytics value; null if they do.</summary>
    public static string? Ineligible()
    {
        if (BackendService.Instance.IsConfigured && !BackendService.Instance.RemoteConfig.IsReady) return "unknown";
        if (Config is not { Enabled: true } config) return "disabled";
        if (!config.HasValidReward) return "no_valid_reward";
        return config.UseOfflinePayerState && IAPService.Instance.HasEverPurchased ? "payer" : null;
    }

    /// <summary>Once, when the services have been created.</summary>
    public static void ListenFromLaunch()
    {
        Foundation.Config.AddListener<string>(ConfigKey, static (_, _) => Reconsider(), invokeImmediately: false);
        ShopNotificationBadge.Register(OfferType, static () => IsVisible && IsReady);
        ShopAdOfferAnalytics.Init();
    }

    public static void DebugResetCooldown()
    {
        Foundation.Config.Delete(LastWatchedKey);
        GlobalSave.SaveToDisk();
        ShopAdOfferAnalytics.OnDebugReset();
        Changed?.Invoke();
    }

    /// <summary>Called after the settings or the save have changed.</summary>
    internal static void Reconsider()
    {
        Changed?.Invoke();
        ShopAdOfferAnalytics.Evaluate();
    }

    /// <summary>Older versions kept the time on the device only.</summary>
    internal static void MigrateFromPlayerPrefs()
    {
        if (!Preferences.Has(LastWatchedKey)) return;
        if (string.IsNullOrEmpty(Foundation.Config.Get(LastWatchedKey, ""))) SetLastWatched(Preferences.GetText(LastWatchedKey));
        Preferences.Delete(LastWatchedKey);
        Preferences.Save();
    }

    static void SetLastWatched(string ticks)
    {
        Foundation.Config.Set(LastWatchedKey, ticks, ConfigFlags.Synced);
        GlobalSave.SaveToDisk();
    }
}
