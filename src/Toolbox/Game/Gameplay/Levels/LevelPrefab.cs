namespace Core.Gameplay;

/// <summary>The header of a level that is authored as a scene.</summary>
public sealed class LevelPrefab : Component
{
    [Authored] public int MoveCount { get; set; } = 20;

    [Authored] public int AndroidMoveCount { get; set; }

    [Authored] public LevelDifficulty Difficulty { get; set; }

    [Authored] public int BackgroundIndex { get; set; } = -1;

    [Authored] public LevelArena Arena { get; set; }

    [Authored] public LevelPhysicsQuality PhysicsQuality { get; set; }
}
