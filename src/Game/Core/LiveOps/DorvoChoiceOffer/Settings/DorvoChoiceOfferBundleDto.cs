using System.Text.Json.Serialization;
using Core.LiveOps.ChoiceOffers;

namespace Core.LiveOps.DorvoChoiceOffer;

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
