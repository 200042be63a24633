/*
 * Holds a version and nothing else, written as a MessagePack array of one element.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A ping request.</summary>
[MessagePackObject]
public sealed class PingDto
{
    public PingDto() { }

    [SerializationConstructor]
    public PingDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
