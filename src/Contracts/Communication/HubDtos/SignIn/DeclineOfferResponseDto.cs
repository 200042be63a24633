/*
 * Confirms with one flag, which is false until the sender sets it.
 */
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The offer is withdrawn.</summary>
[MessagePackObject]
public sealed class DeclineOfferResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Declined { get; set; }
}
