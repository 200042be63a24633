using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the progress that was last reported.</summary>
[MessagePackObject]
public sealed class GetPlayerProgressDto
{
    [Key(0)] public int Version { get; set; } = 1;
}
