using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A sign of life.</summary>
[MessagePackObject]
public sealed class PingResponseDto
{
    public PingResponseDto() { }

    [SerializationConstructor]
    public PingResponseDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
