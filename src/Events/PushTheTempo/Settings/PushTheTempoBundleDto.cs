using System.Text.Json.Serialization;

namespace Core.LiveOps.PushTheTempo;

/// <summary>The document of one weekly slot. Days count from Sunday, and times are UTC.</summary>
public sealed class PushTheTempoBundleDto
{
    /// <summary>Has no effect: the switch is the setting of the same name.</summary>
    [JsonPropertyName("push_the_tempo_enabled")] public bool? Enabled { get; set; }

    [JsonPropertyName("push_the_tempo_unlock_level")] public int? UnlockLevel { get; set; }

    [JsonPropertyName("push_the_tempo_start_day")] public int? StartDay { get; set; }

    [JsonPropertyName("push_the_tempo_start_hour")] public int? StartHour { get; set; }

    [JsonPropertyName("push_the_tempo_start_minute")] public int? StartMinute { get; set; }

    [JsonPropertyName("push_the_tempo_end_day")] public int? EndDay { get; set; }

    [JsonPropertyName("push_the_tempo_end_hour")] public int? EndHour { get; set; }

    [JsonPropertyName("push_the_tempo_end_minute")] public int? EndMinute { get; set; }

    [JsonPropertyName("push_the_tempo_shuffle_tiles")] public bool? ShuffleTiles { get; set; }

    /// <summary>The product of the first paid spin, the second and so on; the last one repeats.</summary>
    [JsonPropertyName("push_the_tempo_round_products")] public List<string?>? RoundProductIds { get; set; }

    /// <summary>Clockwise from the top left.</summary>
    [JsonPropertyName("push_the_tempo_tiles")] public List<PushTheTempoTileDto?>? Tiles { get; set; }
}
