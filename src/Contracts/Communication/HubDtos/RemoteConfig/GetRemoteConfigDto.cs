using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the server's settings unless they are still those of the known version.</summary>
[MessagePackObject]
public sealed class GetRemoteConfigDto
{
    [Key(0)] public string? KnownVersion { get; set; }
}
