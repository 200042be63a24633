namespace Core.Gameplay;

/// <summary>The root of a built level: what its document says of it as a whole, and its stages.</summary>
public sealed partial class Level : Component
{
    SceneObject[]? m_stageRoots;

    [Authored] public int MoveCount { get; set; } = 15;

    [Authored] public LevelDifficulty Difficulty { get; set; }

    [Authored] public int BackgroundIndex { get; set; } = -1;

    [Authored] public LevelArena Arena { get; set; }

    /// <summary>Hold the toys still until something touches them.</summary>
    [Authored] public bool StabilizeOnSpawn { get; set; }

    [Authored] public string? ContentHash { get; set; }

    [Authored] public LevelPhysicsQuality PhysicsQuality { get; set; }

    public LevelDifficulty ArenaDifficulty => Arena.ArenaDifficulty(Difficulty);

    public int StageCount => m_stageRoots?.Length ?? 1;

    public bool IsMultiStage => m_stageRoots != null;

    public override void OnCreate() => PhysicsHelpers.LowColliderQuality = PhysicsQuality == LevelPhysicsQuality.Medium;

    public override void OnPhysicsStep() => RidePlatforms();

    /// <summary>Counted from 0. A level of one stage is its own stage.</summary>
    public SceneObject StageRoot(int index) => m_stageRoots == null ? Owner : m_stageRoots[index];

    public void SetStageRoots(SceneObject[] roots) => m_stageRoots = roots.Length > 1 ? roots : null;

    /// <summary>A stage without toys could never be cleared.</summary>
    public bool HasToysInEveryStage =>
        (m_stageRoots ?? [Owner]).All(static stage => stage.GetBelow<Obstacle>(includeInactive: true) != null);

    /// <summary>Whether this stays in place while the stages change.</summary>
    public bool IsFixedEntity(SceneObject? node)
    {
        if (m_stageRoots == null || node == null || !IsIn(node, Owner)) return false;
        foreach (var root in m_stageRoots)
        {
            if (IsIn(node, root)) return false;
        }

        return LevelStage.IsFixedKind(node.GetAbove<Entity>(includeInactive: true));
    }

    public static bool IsFixed(SceneObject node)
    {
        var level = node.GetAbove<Level>(includeInactive: true);
        return level != null && level.IsFixedEntity(node);
    }

    public int CountFixedObstacles()
    {
        if (m_stageRoots == null) return 0;
        int count = 0;
        foreach (var obstacle in Owner.GetAllBelow<Obstacle>())
        {
            if (IsFixedEntity(obstacle.Owner)) count++;
        }

        return count;
    }

    /// <summary>Counts the active obstacles below the root, whether or not the root itself is active.</summary>
    public static int CountObstacles(SceneObject? root)
    {
        if (root == null) return 0;
        int count = 0;
        foreach (var obstacle in root.GetAllBelow<Obstacle>(includeInactive: true))
        {
            if (IsOnWithin(obstacle.Owner, root)) count++;
        }

        return count;
    }

    static bool IsOnWithin(SceneObject? node, SceneObject root)
    {
        for (; node != null && node != root; node = node.Parent)
        {
            if (!node.ActiveSelf) return false;
        }

        return true;
    }

    static bool IsIn(SceneObject node, SceneObject root) => node == root || node.IsBelow(root);
}
