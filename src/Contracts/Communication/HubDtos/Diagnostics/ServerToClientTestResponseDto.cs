/*
 * Confirms with a version alone; the test message itself isn't part of this answer.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The test message was pushed.</summary>
[MessagePackObject]
public sealed class ServerToClientTestResponseDto
{
    public ServerToClientTestResponseDto() { }

    [SerializationConstructor]
    public ServerToClientTestResponseDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
