using System.Text.Json.Serialization;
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

/// <summary>The document of the choice offer. Whatever it leaves out comes from the next source.</summary>
public sealed class DorvoChoiceOfferBundleDto
{
    [JsonPropertyName("dorvo_choice_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("dorvo_choice_offer_duration_minutes")] public int? DurationMinutes { get; set; }
    [JsonPropertyName("dorvo_choice_offer_cooldown_minutes")] public int? CooldownMinutes { get; set; }
    [JsonPropertyName("dorvo_choice_offer_package_1")] public ChoiceOfferPackageDto? Package1 { get; set; }
    [JsonPropertyName("dorvo_choice_offer_package_2")] public ChoiceOfferPackageDto? Package2 { get; set; }
    [JsonPropertyName("dorvo_choice_offer_package_3")] public ChoiceOfferPackageDto? Package3 { get; set; }
    [JsonPropertyName("dorvo_choice_offer_buy_all_product")] public string? BuyAllProductId { get; set; }

    public ChoiceOfferPackageDto? GetPackage(int index) => index switch { 0 => Package1, 1 => Package2, 2 => Package3, _ => null };
}
