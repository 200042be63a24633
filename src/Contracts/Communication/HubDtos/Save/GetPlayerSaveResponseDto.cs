/*
 * Pairs a status with a save that can be null, so that the reader can tell Unchanged from None.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The cloud save, if it has changed.</summary>
[MessagePackObject]
public sealed class GetPlayerSaveResponseDto
{
    /// <summary>
    /// These numbers travel in Status and must keep their values. 0 is not among them: it is what
    /// an unset Status holds.
    /// </summary>
    public const int Changed = 1;
    public const int Unchanged = 2;
    public const int None = 3;

    [SerializationConstructor]
    public GetPlayerSaveResponseDto() { }

    public GetPlayerSaveResponseDto(int status, PlayerSave? save) => (Status, Save) = (status, save);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("save")] public PlayerSave? Save { get; set; }

    [Key(2), JsonPropertyName("status")] public int Status { get; set; }
}
