using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Retires the device's identity. Only a development server allows it.</summary>
[MessagePackObject]
public sealed class DevResetIdentityDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool DeleteAccount { get; set; }
}
