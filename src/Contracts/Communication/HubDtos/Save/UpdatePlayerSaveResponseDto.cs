/*
 * Answers an update with one of four status numbers, a timestamp and a save that can be null.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the changes were accepted; if not, the conflicting save.</summary>
[MessagePackObject]
public sealed class UpdatePlayerSaveResponseDto
{
    /// <summary>
    /// The numbers travel in Status and must keep their values. They differ from those of
    /// GetPlayerSaveResponseDto: 2 is RemoteSaveIsOlder here but Unchanged there.
    /// </summary>
    public const int Success = 1;
    public const int RemoteSaveIsOlder = 2;
    public const int RemoteSaveIsNewer = 3;
    public const int RemoteVersionIsNewer = 4;

    [SerializationConstructor]
    public UpdatePlayerSaveResponseDto() { }

    /// <summary>
    /// Nothing checks that the three fit together; that is up to the caller.
    /// </summary>
    public UpdatePlayerSaveResponseDto(int status, DateTime timestamp, PlayerSave? save) =>
        (Status, Timestamp, Save) = (status, timestamp, save);

    [Key(0)] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("status")] public int Status { get; set; }

    [Key(2), JsonPropertyName("timestamp")] public DateTime Timestamp { get; set; }

    [Key(3), JsonPropertyName("save")] public PlayerSave? Save { get; set; }
}
