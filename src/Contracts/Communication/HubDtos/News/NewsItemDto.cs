/*
 * Holds one news item with its times, text, rewards and optional extra data.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A message to the player, perhaps with a gift.</summary>
[MessagePackObject]
public sealed class NewsItemDto
{
    [Key(0), JsonPropertyName("id")] public string Id { get; set; } = "";

    [Key(1), JsonPropertyName("topic")] public string Topic { get; set; } = "";

    /// <summary>
    /// Whole seconds, not milliseconds or a DateTime, so convert before comparing with other times.
    /// </summary>
    [Key(2), JsonPropertyName("created_at_epoch_seconds")] public long CreatedAtEpochSeconds { get; set; }

    [Key(3), JsonPropertyName("expires_at_epoch_seconds")] public long ExpiresAtEpochSeconds { get; set; }

    [Key(4), JsonPropertyName("message")] public string Message { get; set; } = "";

    /// <summary>
    /// The list starts empty, but its entries may be null; check each one before use.
    /// </summary>
    [Key(5), JsonPropertyName("rewards")] public List<ShopRewardDto?> Rewards { get; set; } = [];

    [Key(6), JsonPropertyName("data")] public string? Data { get; set; }
}
