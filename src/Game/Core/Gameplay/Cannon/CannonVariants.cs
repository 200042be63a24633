namespace Core.Gameplay;

/// <summary>The models of the cannon, of which one is shown.</summary>
public sealed class CannonVariants : Component
{
    public static CannonVariants? Instance { get; private set; }

    public override void OnCreate() => Instance = this;

    /// <summary>Lays the floor of the level's difficulty under the cannon.</summary>
    public void ApplyFloor(LevelDifficulty difficulty) { }
}
