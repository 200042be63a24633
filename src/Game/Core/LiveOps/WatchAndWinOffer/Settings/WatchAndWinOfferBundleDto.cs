using System.Text.Json.Serialization;

namespace Core.LiveOps.WatchAndWinOffer;

/// <summary>The video ladder's document. What is absent comes from the next source. Times are UTC.</summary>
public sealed class WatchAndWinOfferBundleDto
{
    /// <summary>The switch of older clients; this one has <see cref="WatchAndWinOfferFeature"/>.</summary>
    [JsonPropertyName("watch_and_win_offer_enabled")] public bool? Enabled { get; set; }

    [JsonPropertyName("watch_and_win_offer_unlock_level")] public int? UnlockLevel { get; set; }
    [JsonPropertyName("watch_and_win_offer_start_hour")] public int? StartHour { get; set; }
    [JsonPropertyName("watch_and_win_offer_start_minute")] public int? StartMinute { get; set; }
    [JsonPropertyName("watch_and_win_offer_duration_minutes")] public int? DurationMinutes { get; set; }
    [JsonPropertyName("watch_and_win_offer_version")] public int? Version { get; set; }
    [JsonPropertyName("watch_and_win_offer_steps")] public List<WatchAndWinOfferStepDto?>? Steps { get; set; }
}
