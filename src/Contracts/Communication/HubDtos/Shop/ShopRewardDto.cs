using System.Text.Json.Serialization;
using MessagePack;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>An amount of a resource, by the server's name for it.</summary>
[MessagePackObject]
public sealed class ShopRewardDto
{
    [Key(0), JsonPropertyName("type")] public string Type { get; set; } = "";

    [Key(1), JsonPropertyName("id")] public string Id { get; set; } = "";

    [Key(2), JsonPropertyName("amount")] public long Amount { get; set; }
}
