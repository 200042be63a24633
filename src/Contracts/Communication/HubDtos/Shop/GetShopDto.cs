using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Asks for the storefront unless it is still that of the known version.</summary>
[MessagePackObject]
public sealed class GetShopDto
{
    [Key(0), JsonPropertyName("version")] public int Version { get; set; } = 1;

    [Key(1), JsonPropertyName("known_version")] public string? KnownVersion { get; set; }
}
