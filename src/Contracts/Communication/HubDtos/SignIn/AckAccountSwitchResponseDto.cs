using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The server has closed the switch.</summary>
[MessagePackObject]
public sealed class AckAccountSwitchResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public bool Acked { get; set; }
}
