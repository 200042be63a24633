using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for a switch whose answer was lost.</summary>
[MessagePackObject]
public sealed class ResumeAccountSwitchDto
{
    [Key(0)] public int Version { get; set; } = 1;
}
