/*
 * Carries a version and no filter, for MessagePack and for JSON.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for all news.</summary>
[MessagePackObject]
public sealed class GetNewsFeedDto
{
    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;
}
