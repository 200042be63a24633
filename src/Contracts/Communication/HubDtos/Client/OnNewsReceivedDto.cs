/*
 * Brings the client one news item, with number keys for MessagePack and names for JSON.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos.Client;

/// <summary>A new item of the news.</summary>
[MessagePackObject]
public sealed class OnNewsReceivedDto
{
    [SerializationConstructor]
    public OnNewsReceivedDto() { }

    public OnNewsReceivedDto(NewsItemDto item) => Item = item;

    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    /// <summary>
    /// Starts as an empty item, so an object made without one doesn't hold null.
    /// </summary>
    [Key(1), JsonPropertyName("item")] public NewsItemDto Item { get; set; } = new();
}
