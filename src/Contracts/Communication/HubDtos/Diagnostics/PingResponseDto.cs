/*
 * Answers with a version and no timing data, so a caller must measure the delay itself.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The answer to a ping.</summary>
[MessagePackObject]
public sealed class PingResponseDto
{
    public PingResponseDto() { }

    [SerializationConstructor]
    public PingResponseDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
