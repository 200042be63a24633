using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Changes to a cloud save.</summary>
[MessagePackObject]
public sealed class PlayerSaveUpdate
{
    /// <summary>The timestamp of the save that the changes were made to.</summary>
    [Key(0), JsonPropertyName("prev_timestamp")] public DateTime PrevTimestamp { get; set; }

    [Key(1), JsonPropertyName("version")] public int Version { get; set; }

    [Key(2), JsonPropertyName("data")] public Dictionary<string, object?> Data { get; set; } = [];

    [Key(3), JsonPropertyName("deleted_keys")] public List<string> DeletedKeys { get; set; } = [];

    /// <summary>Lets the server recognise an update that is sent again.</summary>
    [Key(4), JsonPropertyName("update_id")] public string UpdateId { get; set; } = "";
}
