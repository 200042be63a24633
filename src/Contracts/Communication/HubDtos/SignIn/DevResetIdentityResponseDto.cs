using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Whether the device's identity was retired.</summary>
[MessagePackObject]
public sealed class DevResetIdentityResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Reset { get; set; }
}
