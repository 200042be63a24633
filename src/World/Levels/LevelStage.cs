namespace Core.Gameplay;

/// <summary>Marks a stage of a level that is authored as a scene.</summary>
public sealed class LevelStage : Component
{
    /// <summary>From 1, without gaps.</summary>
    [Authored] public int Index { get; set; } = 1;

    [Authored] public bool OverrideZ { get; set; } = true;

    /// <summary>Depth at which the stage is played, if <see cref="OverrideZ"/> is on.</summary>
    [Authored] public float Z { get; set; } = -1;

    /// <summary>The kinds that stay where they are while the stages change. A destroyed entity is none.</summary>
    public static bool IsFixedKind(Entity? entity) => entity is Pinata or Blocker or Hammer && entity != null;
}
