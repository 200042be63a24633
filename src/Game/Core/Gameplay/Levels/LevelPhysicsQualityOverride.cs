namespace Core.Gameplay;

/// <summary>A developer's choice of the physics quality of all levels.</summary>
public enum LevelPhysicsQualityOverride
{
    None = 0,
    High = 1,
    Medium = 2,
}
