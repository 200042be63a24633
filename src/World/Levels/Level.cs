using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>The root of a built level: what its document says of it as a whole, and its stages.</summary>
public sealed class Level : Component
{
    const string PlatformLayer = "LevelPlatform";

    /// <summary>The search for the platform below starts this much above the toy's centre.</summary>
    const float ProbeLift = 0.1f;

    const float ProbeLength = 100;

    SceneObject[]? m_stageRoots;
    List<SpawnStabilizedBody> m_spawnStabilizedBodies = [];

    /// <summary>All but the fixed entities stand still.</summary>
    public static bool MotionHeld { get; set; }

    /// <summary>The stage that waits for its turn.</summary>
    public static SceneObject? HeldStage { get; set; }

    /// <summary>The later stages that are already on the screen, as in wide windows.</summary>
    public static List<SceneObject> LaterStages { get; } = [];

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

    /// <summary>A stage without toys could never be cleared.</summary>
    public bool HasToysInEveryStage =>
        (m_stageRoots ?? [Owner]).All(static stage => stage.GetBelow<Obstacle>(includeInactive: true) != null);

    public override void OnCreate() => PhysicsHelpers.LowColliderQuality = PhysicsQuality == LevelPhysicsQuality.Medium;

    public override void OnPhysicsStep() => RidePlatforms();

    /// <summary>Counted from 0. A level of one stage is its own stage.</summary>
    public SceneObject StageRoot(int index) => m_stageRoots == null ? Owner : m_stageRoots[index];

    public void SetStageRoots(SceneObject[] roots) => m_stageRoots = roots.Length > 1 ? roots : null;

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

    /// <summary>
    /// In levels that ask for it, holds the toys below a stage's root, or those of the whole level, exactly where they were
    /// placed until a ball touches one. Those held already stay held.
    /// </summary>
    public void ApplySpawnStabilization(SceneObject? root = null)
    {
        if (!StabilizeOnSpawn) return;
        var bodies = (root != null ? root : Owner).GetAllBelow<Rigidbody>();
        var held = new List<SpawnStabilizedBody>(bodies.Count);
        foreach (var entry in m_spawnStabilizedBodies)
        {
            if (IsStillHeld(entry)) held.Add(entry);
        }

        foreach (var body in bodies)
        {
            if (!body.IsKinematic && body.Owner.GetAbove<Obstacle>() != null) held.Add(Hold(body));
        }

        m_spawnStabilizedBodies = held;
    }

    /// <summary>Something that can move has been hit: from now on its level holds no toys still.</summary>
    public static void ReleaseToysAround(SceneObject hit)
    {
        var level = hit.GetAbove<Level>();
        if (level != null) level.ReleaseSpawnStabilization();
    }

    /// <summary>Releases all held toys, except those of stages that still wait.</summary>
    public void ReleaseSpawnStabilization()
    {
        if (MotionHeld) return;
        foreach (var entry in m_spawnStabilizedBodies)
        {
            if (!IsStillHeld(entry) || IsHeld(entry.Body.Owner)) continue;
            entry.Body.IsKinematic = false;
            // On a moving table a tower that stands still would topple.
            var platform = entry.Platform;
            entry.Body.Velocity = platform != null ? platform.PointVelocity(entry.Body.WorldCenterOfMass) : Vector3.Zero;
            entry.Body.AngularVelocity = platform != null ? platform.AngularVelocity : Vector3.Zero;
            entry.Body.WakeUp();
            if (entry.Body.Owner.TryGet<Obstacle>(out var obstacle)) obstacle.ResetContactState();
        }
    }

    static SpawnStabilizedBody Hold(Rigidbody body)
    {
        body.Velocity = body.AngularVelocity = Vector3.Zero;
        body.IsKinematic = true;
        var platform = PlatformBelow(body);
        if (platform == null) return new SpawnStabilizedBody(body, null, body.Position, body.Rotation);
        var node = platform.DrivenTransform;
        return new SpawnStabilizedBody(
            body, platform, node.ToLocal(body.Position), Quaternion.Inverse(node.Rotation) * body.Rotation);
    }

    /// <summary>The table that carries a toy. One that sticks out over the edge stands on the toy below it.</summary>
    static Platform? PlatformBelow(Rigidbody toy)
    {
        var from = toy.WorldCenterOfMass + new Vector3(0, ProbeLift, 0);
        if (Physics.Raycast(from, -Vector3.UnitY, out var hit, ProbeLength, Layers.Mask(PlatformLayer)))
            return hit.Collider.Owner.GetAbove<Platform>();
        if (!Physics.Raycast(from, -Vector3.UnitY, out hit, ProbeLength, Layers.Mask("Obstacle"))) return null;
        var below = hit.Collider.Body;
        return below != null && below.WorldCenterOfMass.Y < toy.WorldCenterOfMass.Y ? PlatformBelow(below) : null;
    }

    static bool IsStillHeld(in SpawnStabilizedBody entry) => entry.Body != null && entry.Body.IsKinematic;

    void RidePlatforms()
    {
        foreach (var entry in m_spawnStabilizedBodies)
        {
            if (!IsStillHeld(entry) || entry.Platform == null || !entry.Body.Owner.IsActive) continue;
            var node = entry.Platform.DrivenTransform;
            entry.Body.MoveTo(node.ToWorld(entry.PlatformLocalPosition), node.Rotation * entry.PlatformLocalRotation);
        }
    }

    /// <summary>Whether it has to stand still. Everything that moves by itself asks here first.</summary>
    public static bool IsHeld(SceneObject node)
    {
        if ((MotionHeld && !IsFixed(node)) || (HeldStage != null && IsIn(node, HeldStage))) return true;
        foreach (var stage in LaterStages)
        {
            if (IsIn(node, stage)) return true;
        }

        return false;
    }

    public static void ReleaseMotion()
    {
        MotionHeld = false;
        HeldStage = null;
        LaterStages.Clear();
    }
}

/// <summary>An obstacle's body that is held where it was placed, and the platform that it rides.</summary>
/// <param name="PlatformLocalPosition">In the platform's space; in the world without a platform.</param>
/// <param name="PlatformLocalRotation">Relative to the platform; in the world without one.</param>
readonly record struct SpawnStabilizedBody(
    Rigidbody Body, Platform? Platform, Vector3 PlatformLocalPosition, Quaternion PlatformLocalRotation);
