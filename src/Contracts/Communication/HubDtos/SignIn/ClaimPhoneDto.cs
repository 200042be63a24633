using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Makes this device the main one of the signed-in account.</summary>
[MessagePackObject]
public sealed class ClaimPhoneDto
{
    [Key(0)] public int Version { get; set; } = 1;
}
