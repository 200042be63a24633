/*
 * Carries the welcome offer's settings from a document to WelcomeOfferSettings.Resolve. The same
 * shape serves the remote document and the local one, including the one built from the catalogue.
 * Every property is nullable so that a missing value can be told from a given 0 or false.
 */
using System.Text.Json.Serialization;

namespace Core.LiveOps.WelcomeOffer;

/// <summary>The welcome offer's settings as a document; whatever is absent comes from the layer below.</summary>
public sealed class WelcomeOfferBundleDto
{
    [JsonPropertyName("welcome_offer_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("welcome_offer_unlock_level")] public int? UnlockLevel { get; set; }
    /// <summary>
    /// False is a setting of its own here, while null leaves the choice to the layer below.
    /// </summary>
    [JsonPropertyName("welcome_offer_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("welcome_offer_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("welcome_offer_min_session")] public int? MinSession { get; set; }
    [JsonPropertyName("welcome_offer_duration_hours")] public int? DurationHours { get; set; }
    [JsonPropertyName("welcome_offer_product")] public string? ProductId { get; set; }
    [JsonPropertyName("welcome_offer_rewards")] public List<LiveOpsRewardDto>? Rewards { get; set; }
}
