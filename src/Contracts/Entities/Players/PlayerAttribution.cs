/*
 * Carries the outcome of attributing an install, as plain data that Player.Attribution holds, or
 * null there when none is set. The texts start as "" rather than null, so a detail that was not
 * filled in reads as empty. The integer keys are positions in a MessagePack array and must keep
 * their numbers.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Entities.Players;

/// <summary>The server's verdict on where an install came from.</summary>
[MessagePackObject]
public sealed class PlayerAttribution
{
    /// <summary>One of the <see cref="AttributionStatuses"/>.</summary>
    [Key(0), JsonPropertyName("status")] public string Status { get; set; } = "";

    [Key(1), JsonPropertyName("media_source")] public string MediaSource { get; set; } = "";

    [Key(2), JsonPropertyName("campaign")] public string Campaign { get; set; } = "";

    [Key(3), JsonPropertyName("campaign_id")] public string CampaignId { get; set; } = "";

    [Key(4), JsonPropertyName("adset")] public string Adset { get; set; } = "";

    [Key(5), JsonPropertyName("ad")] public string Ad { get; set; } = "";

    [Key(6), JsonPropertyName("channel")] public string Channel { get; set; } = "";

    [Key(7), JsonPropertyName("site_id")] public string SiteId { get; set; } = "";

    [Key(8), JsonPropertyName("conversion_type")] public string ConversionType { get; set; } = "";

    [Key(9), JsonPropertyName("install_time")] public DateTime? InstallTime { get; set; }

    [Key(10), JsonPropertyName("event_time")] public DateTime? EventTime { get; set; }

    /// <summary>
    /// Unlike InstallTime and EventTime this cannot be null, so until it is set it reads as
    /// DateTime.MinValue, not as a missing time.
    /// </summary>
    [Key(11), JsonPropertyName("resolved_at")] public DateTime ResolvedAt { get; set; }

    /// <summary>One of the <see cref="CampaignSegments"/>.</summary>
    [Key(12), JsonPropertyName("segment")] public string? Segment { get; set; } = "";
}
