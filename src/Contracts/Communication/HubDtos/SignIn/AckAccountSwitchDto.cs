using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Tells the server that the device has made a switch.</summary>
[MessagePackObject]
public sealed class AckAccountSwitchDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public string? SwitchId { get; set; }
}
