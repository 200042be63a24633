using System.Text.Json.Serialization;
using Core.Shop.Data;

namespace Core.LiveOps.Journey;

/// <summary>One reward line of a rung in the remote document.</summary>
public sealed record JourneyRewardDto([property: JsonPropertyName("t")] int Type, [property: JsonPropertyName("a")] long Amount)
{
    [JsonIgnore] public bool IsKnownType => Enum.IsDefined((GameResourceType)Type);

    [JsonIgnore] public bool IsValid => Amount > 0 && IsKnownType;
}
