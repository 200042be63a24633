/*
 * Returns the news items as a list with a version.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>All news for this player.</summary>
[MessagePackObject]
public sealed class GetNewsFeedResponseDto
{
    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    /// <summary>
    /// Starts as an empty list, so items can be added straight away.
    /// </summary>
    [Key(1), JsonPropertyName("items")] public List<NewsItemDto> Items { get; set; } = [];
}
