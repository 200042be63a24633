using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the state of the session.</summary>
[MessagePackObject]
public sealed class GetAuthSessionDto
{
    [Key(0)] public int Version { get; set; } = 1;
}
