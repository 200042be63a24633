using System.Text.Json.Serialization;

namespace Core.Gameplay;

/// <summary>The data of a level document. The members' names and order match the JSON.</summary>
public sealed class LevelData
{
    public int Version { get; set; } = 1;

    /// <summary>Identifies the content in reports; nothing checks it.</summary>
    public string? ContentHash { get; set; }

    public int MoveCount { get; set; } = 20;

    /// <summary>In place of <see cref="MoveCount"/> on Android, unless it is 0.</summary>
    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public int AndroidMoveCount { get; set; }

    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public LevelDifficulty Difficulty { get; set; }

    /// <summary>-1 takes the background of the arena.</summary>
    public int BackgroundIndex { get; set; } = -1;

    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public LevelArena Arena { get; set; }

    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public bool StabilizeOnSpawn { get; set; }

    [JsonIgnore(Condition = JsonIgnoreCondition.WhenWritingDefault)]
    public LevelPhysicsQuality PhysicsQuality { get; set; }

    /// <summary>In the order in which they are built.</summary>
    public List<EntityData?>? Entities { get; set; } = [];
}
