using System.Text.Json.Serialization;

namespace Core.LiveOps.DynamicDorvoChoiceOffer;

/// <summary>The document of the themed choice: a block of settings for each skin.</summary>
public sealed class DynamicDorvoChoiceOfferBundleDto
{
    /// <summary>For skins without one of their own.</summary>
    [JsonPropertyName("dynamic_dorvo_choice_offer_unlock_level")] public int? UnlockLevel { get; set; }

    [JsonPropertyName("dynamic_dorvo_choice_offer_variants")]
    public Dictionary<string, DynamicDorvoChoiceOfferVariantDto?> Variants { get; set; } = [];

    public DynamicDorvoChoiceOfferVariantDto? GetVariant(string? variantId)
    {
        if (string.IsNullOrWhiteSpace(variantId)) return null;
        foreach (var (id, block) in Variants)
        {
            if (DynamicDorvoChoiceOfferVariant.IdsEqual(id, variantId)) return block;
        }

        return null;
    }
}
