/*
 * Needs no id, since it asks about the caller; the version is the sole content.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the signed-in player.</summary>
[MessagePackObject]
public sealed class GetPlayerDto
{
    public GetPlayerDto() { }

    [SerializationConstructor]
    public GetPlayerDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
