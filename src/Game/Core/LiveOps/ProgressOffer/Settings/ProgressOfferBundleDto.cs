using System.Text.Json.Serialization;

namespace Core.LiveOps.ProgressOffer;

/// <summary>The progress offer's settings as a document; whatever is absent comes from the layer below.</summary>
public sealed class ProgressOfferBundleDto
{
    [JsonPropertyName("progress_offer_content_version")] public int? ContentVersion { get; set; }
    [JsonPropertyName("progress_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("progress_offer_auto_start")] public bool? AutoStart { get; set; }
    [JsonPropertyName("progress_offer_starts_at_app_open")] public bool? StartsAtAppOpen { get; set; }
    [JsonPropertyName("progress_offer_min_remaining_minutes")] public int? MinRemainingMinutes { get; set; }
    [JsonPropertyName("progress_offer_first_instance_minutes")] public int? FirstInstanceMinutes { get; set; }
    [JsonPropertyName("progress_offer_daily_reshow_enabled")] public bool? DailyReshowEnabled { get; set; }
    [JsonPropertyName("progress_offer_daily_reshow_cooldown_minutes")] public int? DailyReshowCooldownMinutes { get; set; }
    [JsonPropertyName("progress_offer_start_day")] public int? StartDay { get; set; }
    [JsonPropertyName("progress_offer_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("progress_offer_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("progress_offer_end_day")] public int? EndDay { get; set; }
    [JsonPropertyName("progress_offer_end_hour")] public int? EndHour { get; set; }
    [JsonPropertyName("progress_offer_end_minute")] public int? EndMinute { get; set; }
    [JsonPropertyName("progress_offer_stages")] public List<ProgressOfferStageDto?>? Stages { get; set; }
    [JsonPropertyName("progress_offer_payer_stages")] public List<ProgressOfferStageDto?>? PayerStages { get; set; }
}
