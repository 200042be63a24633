using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks who has invited this player.</summary>
[MessagePackObject]
public sealed class GetReferralAttributionDto
{
    [Key(0)] public int Version { get; set; } = 1;
}
