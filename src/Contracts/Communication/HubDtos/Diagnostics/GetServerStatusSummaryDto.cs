/*
 * Carries nothing but a version, which is 1 unless the caller or the message read gives another.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks how the server is doing.</summary>
[MessagePackObject]
public sealed class GetServerStatusSummaryDto
{
    public GetServerStatusSummaryDto() { }

    [SerializationConstructor]
    public GetServerStatusSummaryDto(int version) => Version = version;

    [Key(0)] public int Version { get; set; } = 1;
}
