using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Holds the toys of levels that ask for it exactly where they were placed, until a ball touches one.</summary>
public sealed partial class Level
{
    const string PlatformLayer = "LevelPlatform";

    /// <summary>The search for the platform below starts this much above the toy's centre.</summary>
    const float ProbeLift = 0.1f;

    const float ProbeLength = 100;

    List<SpawnStabilizedBody> m_spawnStabilizedBodies = [];

    /// <summary>Holds the toys below a stage's root, or those of the whole level; those held already stay held.</summary>
    public void ApplySpawnStabilization(SceneObject? root = null)
    {
        if (!StabilizeOnSpawn) return;
        var bodies = (root != null ? root : Owner).GetAllBelow<Rigidbody>();
        var held = new List<SpawnStabilizedBody>(bodies.Count);
        foreach (var entry in m_spawnStabilizedBodies)
        {
            if (IsStillHeld(entry)) held.Add(entry);
        }

        int platforms = Layers.Mask(PlatformLayer);
        foreach (var body in bodies)
        {
            if (!body.IsKinematic && body.Owner.GetAbove<Obstacle>() != null) held.Add(Hold(body, platforms));
        }

        m_spawnStabilizedBodies = held;
    }

    /// <summary>Releases all held toys, except those of stages that still wait.</summary>
    public void ReleaseSpawnStabilization()
    {
        if (MotionHeld) return;
        foreach (var entry in m_spawnStabilizedBodies)
        {
            if (!IsStillHeld(entry) || IsHeld(entry.Body.Owner)) continue;
            entry.Body.Velocity = entry.Body.AngularVelocity = Vector3.Zero;
            entry.Body.IsKinematic = false;
            entry.Body.WakeUp();
            if (entry.Body.Owner.TryGet<Obstacle>(out var obstacle)) obstacle.ResetContactState();
        }
    }

    static SpawnStabilizedBody Hold(Rigidbody body, int platforms)
    {
        var from = body.WorldCenterOfMass + new Vector3(0, ProbeLift, 0);
        bool isHit = Physics.Raycast(from, -Vector3.UnitY, out var hit, ProbeLength, platforms);
        var platform = isHit ? hit.Collider.Owner.GetAbove<Platform>() : null;
        body.Velocity = body.AngularVelocity = Vector3.Zero;
        body.IsKinematic = true;
        if (platform == null) return new SpawnStabilizedBody(body, null, body.Position, body.Rotation);
        var node = platform.Owner;
        return new SpawnStabilizedBody(
            body, node, node.ToLocal(body.Position), Quaternion.Inverse(node.Rotation) * body.Rotation);
    }

    static bool IsStillHeld(in SpawnStabilizedBody entry) => entry.Body != null && entry.Body.IsKinematic;

    void RidePlatforms()
    {
        foreach (var entry in m_spawnStabilizedBodies)
        {
            if (!IsStillHeld(entry) || entry.Platform == null || !entry.Body.Owner.IsActive) continue;
            entry.Body.MoveTo(
                entry.Platform.ToWorld(entry.PlatformLocalPosition), entry.Platform.Rotation * entry.PlatformLocalRotation);
        }
    }
}
