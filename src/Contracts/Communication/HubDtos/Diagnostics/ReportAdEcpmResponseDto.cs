using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the server took the report of an ad's revenue.</summary>
[MessagePackObject]
public sealed class ReportAdEcpmResponseDto
{
    [Key(0)] public bool Accepted { get; set; }
}
