using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

/// <summary>
/// The settings of the choice offer, value by value: the remote document over the tuning asset over the defaults.
/// </summary>
public static class DorvoChoiceOfferConfig
{
    public const int DefaultUnlockLevel = 30, DefaultDurationMinutes = 60, DefaultCooldownMinutes = 360;

    static readonly ChoiceOfferGoods s_builtIn = ChoiceOfferGoods.BuiltIn("choice");

    public static LiveOpsDocument<DorvoChoiceOfferBundleDto> Bundle { get; } =
        new("dorvo_choice_offer_config", "[DorvoChoiceOffer]");

    /// <summary>Handed over by the service.</summary>
    public static DorvoChoiceOfferTuningConfig? Tuning { get; set; }

    public static bool HasDoc => Doc != null;

    public static bool HasSource => HasDoc || Local != null;

    public static int UnlockLevel => Math.Max(1, Doc?.UnlockLevel ?? Local?.UnlockLevel ?? DefaultUnlockLevel);

    public static int DurationMinutes => Math.Max(1, Doc?.DurationMinutes ?? Local?.DurationMinutes ?? DefaultDurationMinutes);

    public static int CooldownMinutes => Math.Max(0, Doc?.CooldownMinutes ?? Local?.CooldownMinutes ?? DefaultCooldownMinutes);

    public static string BuyAllProductId =>
        SettingText.FirstNotBlank(Doc?.BuyAllProductId, Local?.BuyAllProductId) ?? s_builtIn.BuyAllProductId;

    /// <summary>An invalid package is not replaced: it keeps the offer from starting.</summary>
    public static ChoiceOfferGoods Goods =>
        new([.. s_builtIn.Packages.Select(static (package, i) => Doc?.GetPackage(i) ?? Local?.GetPackage(i) ?? package)],
            BuyAllProductId);

    static DorvoChoiceOfferBundleDto? Doc => Bundle.Doc;

    static DorvoChoiceOfferBundleDto? Local => Tuning != null ? Tuning.Document : null;
}
