using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Names the offer to accept or to decline.</summary>
[MessagePackObject]
public sealed class IdentityOfferDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? OfferId { get; set; }
}
