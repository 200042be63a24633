/*
 * Sends nothing but a version, as key 0 in MessagePack and as "version" in JSON.
 */
using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the player's purchases.</summary>
[MessagePackObject]
public sealed class GetIAPRecordsDto
{
    public GetIAPRecordsDto() { }

    /// <summary>
    /// The version that was read replaces the default of 1.
    /// </summary>
    [SerializationConstructor]
    public GetIAPRecordsDto(int version) => Version = version;

    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;
}
