using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The server's settings for this player, as an answer or as a push.</summary>
[MessagePackObject]
public sealed class GetRemoteConfigResponseDto
{
    [Key(0)] public string? Version { get; set; }

    [Key(1)] public bool NotModified { get; set; }

    [Key(2)] public Dictionary<string, string>? Values { get; set; }

    [Key(3)] public List<ExperimentAssignmentDto>? Assignments { get; set; } = [];

    [Key(4), JsonPropertyName("segments"), JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingNull)]
    public Dictionary<string, string>? Segments { get; set; }
}
