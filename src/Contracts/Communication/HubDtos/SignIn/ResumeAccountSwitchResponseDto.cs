using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>The switch that is still open for this session, if any.</summary>
[MessagePackObject]
public sealed class ResumeAccountSwitchResponseDto
{
    [Key(0)] public int Version { get; set; } = 1;

    [Key(1)] public AccountSwitchDto? Switch { get; set; }
}
