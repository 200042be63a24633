namespace Core.Gameplay;

/// <summary>Shows what lies behind and below the level.</summary>
public sealed class GameplayBackgroundController : Component
{
    public static GameplayBackgroundController? Instance { get; private set; }

    public override void OnCreate() => Instance = this;

    /// <param name="backgroundIndex">Below 0 for the one of the difficulty.</param>
    public void Apply(LevelDifficulty arenaDifficulty, int backgroundIndex) { }
}
