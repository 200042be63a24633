using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Monetization;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>A node of an offer's condition: it combines its children, or is a single requirement.</summary>
[MessagePackObject]
public sealed class ConditionDto
{
    [Key(0), JsonPropertyName("node")] public string Node { get; set; } = MonetizationConditionNodes.And;

    [Key(1), JsonPropertyName("children")] public List<ConditionDto>? Children { get; set; }

    [Key(2), JsonPropertyName("requirement")] public RequirementDto? Requirement { get; set; }
}
