/*
 * Wraps a PlayerSaveUpdate, which can be null, in a versioned message.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Sends changes to the cloud save.</summary>
[MessagePackObject]
public sealed class UpdatePlayerSaveDto
{
    [SerializationConstructor]
    public UpdatePlayerSaveDto() { }

    public UpdatePlayerSaveDto(PlayerSaveUpdate? update) => Update = update;

    /// <summary>
    /// Belongs to this message only; the update inside has a Version of its own.
    /// </summary>
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("update")] public PlayerSaveUpdate? Update { get; set; }
}
