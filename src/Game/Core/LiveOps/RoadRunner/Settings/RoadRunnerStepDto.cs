using System.Text.Json.Serialization;

namespace Core.LiveOps.RoadRunner;

/// <summary>One step of a document.</summary>
public sealed record RoadRunnerStepDto(
    [property: JsonPropertyName("w")] int RequiredWinStreak,
    [property: JsonPropertyName("c")] ChestColor Chest,
    [property: JsonPropertyName("r")] IReadOnlyList<LiveOpsRewardDto?>? Rewards)
{
    [JsonIgnore] public bool IsKnownChest => Enum.IsDefined(Chest);
}
