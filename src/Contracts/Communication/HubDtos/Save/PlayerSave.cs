using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A whole cloud save.</summary>
[MessagePackObject]
public sealed class PlayerSave
{
    public PlayerSave() { }

    [SerializationConstructor]
    public PlayerSave(DateTime timestamp, int version, Dictionary<string, object?>? data) =>
        (Timestamp, Version, Data) = (timestamp, version, data ?? []);

    /// <summary>The server's timestamp, compared to the tick. The zero date stands for no save.</summary>
    [Key(0), JsonPropertyName("timestamp")] public DateTime Timestamp { get; set; }

    [Key(1), JsonPropertyName("version")] public int Version { get; set; }

    [Key(2), JsonPropertyName("data")] public Dictionary<string, object?> Data { get; set; } = [];

    /// <summary>A newer build has written it.</summary>
    [Key(3), JsonPropertyName("update_required")] public bool UpdateRequired { get; set; }
}
