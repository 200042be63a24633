using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the cloud save unless it still has the known timestamp.</summary>
[MessagePackObject]
public sealed class GetPlayerSaveDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("known_timestamp")] public DateTime? KnownTimestamp { get; set; }
}
