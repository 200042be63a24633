using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks the server to fail with an unexpected error.</summary>
[MessagePackObject]
public sealed class TriggerExceptionDto
{
    public TriggerExceptionDto() { }

    [SerializationConstructor]
    public TriggerExceptionDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
