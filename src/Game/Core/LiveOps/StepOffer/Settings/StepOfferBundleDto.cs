using System.Text.Json.Serialization;

namespace Core.LiveOps.StepOffer;

/// <summary>The step offer's document. What is absent comes from the next source. Days count from Sunday, times are UTC.</summary>
public sealed class StepOfferBundleDto
{
    [JsonPropertyName("step_offer_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("step_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("step_offer_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("step_offer_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("step_offer_ad_intro_enabled")] public bool? AdIntroEnabled { get; set; }
    [JsonPropertyName("step_offer_start_day")] public int? StartDay { get; set; }
    [JsonPropertyName("step_offer_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("step_offer_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("step_offer_end_day")] public int? EndDay { get; set; }
    [JsonPropertyName("step_offer_end_hour")] public int? EndHour { get; set; }
    [JsonPropertyName("step_offer_end_minute")] public int? EndMinute { get; set; }
    [JsonPropertyName("step_offer_steps")] public List<StepOfferStepDto?>? Steps { get; set; }
    [JsonPropertyName("step_offer_ad_ladders")] public List<List<StepOfferStepDto?>?>? AdLadders { get; set; }
}
