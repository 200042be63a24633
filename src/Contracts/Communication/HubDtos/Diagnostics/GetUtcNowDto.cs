/*
 * Carries a version and no other input; a request built without arguments has version 1.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the server's clock.</summary>
[MessagePackObject]
public sealed class GetUtcNowDto
{
    public GetUtcNowDto() { }

    [SerializationConstructor]
    public GetUtcNowDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
