namespace Core.Gameplay;

/// <summary>What a level asks of the physics.</summary>
public enum LevelPhysicsQuality
{
    High = 0,
    Medium = 1,
}
