using Core.LiveOps.ChoiceOffers;
using Core.Shop.Data;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The settings of each skin, value by value: the remote document over the tuning asset over the defaults.</summary>
public static class DynamicDorvoChoiceOfferConfig
{
    const int DefaultUnlockLevel = 30, HoursPerWeek = 7 * 24;

    static readonly ChoiceOfferGoods s_builtIn = ChoiceOfferGoods.BuiltIn("cart");

    public static LiveOpsDocument<DynamicDorvoChoiceOfferBundleDto> Bundle { get; } =
        new("buy_all_offer_config", "[DynamicDorvoChoiceOffer]");

    /// <summary>Handed over by the service.</summary>
    public static DynamicDorvoChoiceOfferTuningConfig? Tuning { get; set; }

    public static bool HasDoc => Doc != null;

    public static bool HasSource => HasDoc || Local != null;

    public static int UnlockLevel => Math.Max(1, Doc?.UnlockLevel ?? Local?.UnlockLevel ?? DefaultUnlockLevel);

    static DynamicDorvoChoiceOfferBundleDto? Doc => Bundle.Doc;

    static DynamicDorvoChoiceOfferBundleDto? Local => Tuning != null ? Tuning.Document : null;

    public static int SkinUnlockLevel(string? id) => Math.Max(1, Resolve(id, static block => block?.UnlockLevel, UnlockLevel));

    public static string? AbKey(string? id) => SettingText.FirstNotBlank(Doc?.GetVariant(id)?.AbKey, Local?.GetVariant(id)?.AbKey);

    public static bool IsArmOn(string? id) => AbKey(id) is not { } key || Config.Get(key, false);

    public static int DurationMinutes(string? id) => Math.Max(1, Resolve(id, static block => block?.DurationMinutes, 60));

    public static long DurationMs(string? id) => DurationMinutes(id) * TimeSpan.MillisecondsPerMinute;

    public static int CooldownMinutes(string? id) => Math.Max(0, Resolve(id, static block => block?.CooldownMinutes, 360));

    public static long CooldownMs(string? id) => CooldownMinutes(id) * TimeSpan.MillisecondsPerMinute;

    public static DayOfWeek WindowStartDay(string? id) =>
        (DayOfWeek)((Resolve(id, static block => block?.WindowStartDay, (int)DayOfWeek.Tuesday) % 7 + 7) % 7);

    public static int WindowStartHour(string? id) => Math.Clamp(Resolve(id, static block => block?.WindowStartHour, 0), 0, 23);

    public static int WindowHours(string? id) => Math.Clamp(Resolve(id, static block => block?.WindowHours, 48), 1, HoursPerWeek);

    public static long WindowMs(string? id) => WindowHours(id) * TimeSpan.MillisecondsPerHour;

    public static bool WindowLocalTime(string? id) => Resolve(id, static block => block?.WindowLocalTime, true);

    public static int WindowMaxBuyCount(string? id) => Math.Max(0, Resolve(id, static block => block?.WindowMaxBuyCount, 2));

    public static int BuyAllDiscountPercent(string? id) =>
        Math.Clamp(Resolve(id, static block => block?.BuyAllDiscountPercent, 20), 0, 99);

    /// <summary>An invalid package is not replaced: it keeps the offer from starting.</summary>
    public static ChoiceOfferGoods GetGoods(string? id)
    {
        var (remote, local) = (Doc?.GetVariant(id), Local?.GetVariant(id));
        return new(
            remote?.GetPackages() ?? local?.GetPackages() ?? s_builtIn.Packages,
            SettingText.FirstNotBlank(remote?.BuyAllProductId, local?.BuyAllProductId) ?? s_builtIn.BuyAllProductId);
    }

    /// <summary>The skins that have a block, those of the remote document first.</summary>
    public static List<string> ConfiguredVariantIds() =>
    [
        .. new[] { Doc, Local }.SelectMany(static document => document?.Variants.Keys ?? Enumerable.Empty<string>())
            .Select(static id => id.Trim()).Where(static id => id.Length > 0).Distinct(StringComparer.OrdinalIgnoreCase),
    ];

    /// <summary>By the first skin that sells the product.</summary>
    public static List<ShopReward> FindRewardsForProduct(string? productId) =>
        ConfiguredVariantIds().DefaultIfEmpty().Select(GetGoods).FirstOrDefault(goods => goods.SlotIndexFor(productId) != null)
            ?.RewardsFor(productId) ?? [];

    static T Resolve<T>(string? id, Func<DynamicDorvoChoiceOfferVariantDto?, T?> pick, T fallback) where T : struct =>
        pick(Doc?.GetVariant(id)) ?? pick(Local?.GetVariant(id)) ?? fallback;
}
