using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Never arrives from a server that fails as asked.</summary>
[MessagePackObject]
public sealed class TriggerExceptionResponseDto
{
    public TriggerExceptionResponseDto() { }

    [SerializationConstructor]
    public TriggerExceptionResponseDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
