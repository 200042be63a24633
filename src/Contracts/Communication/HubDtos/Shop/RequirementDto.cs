/*
 * Holds the item, operator and number of one comparison, as a single requirement in the tree of
 * ConditionDto.
 */
using System.Text.Json.Serialization;
using MessagePack;
using ZarederIdeve.Contracts.Monetization;

namespace ZarederIdeve.Contracts.Communication.HubDtos;

/// <summary>Compares one value of the player with a number.</summary>
[MessagePackObject]
public sealed class RequirementDto
{
    /// <summary>
    /// With the defaults of Op and Value, an object with nothing set reads as CurrentLevel Eq 0.
    /// </summary>
    [Key(0), JsonPropertyName("item")] public string Item { get; set; } = MonetizationRequirementItems.CurrentLevel;

    [Key(1), JsonPropertyName("op")] public string Op { get; set; } = MonetizationRequirementOps.Eq;

    [Key(2), JsonPropertyName("value")] public int Value { get; set; }

    [Key(3), JsonPropertyName("sub_value")] public string? SubValue { get; set; }
}
