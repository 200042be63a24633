using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Activates stages, and freezes their bodies while they wait or are moved.</summary>
sealed class StageBodies
{
    static readonly List<Rigidbody> s_bodyBuffer = new(256);

    /// <summary>The frozen bodies of the stages that are being moved.</summary>
    readonly List<FrozenBody> m_frozenBodies = [];

    /// <summary>The frozen bodies of each stage that waits for its turn.</summary>
    readonly Dictionary<SceneObject, List<FrozenBody>> m_parkedBodies = [];

    public static void ActivateStage(Level level, SceneObject stage)
    {
        if (stage.ActiveSelf) return;
        foreach (var obstacle in stage.GetAllBelow<Obstacle>(includeInactive: true)) obstacle.ResetContactState();
        PhysicsHelpers.LowColliderQuality = level.PhysicsQuality == LevelPhysicsQuality.Medium;
        stage.SetActive(true);
    }

    public static void WakeStages(Level level, int first, int last)
    {
        for (int i = first; i <= last; i++) ActivateStage(level, level.StageRoot(i));
        Physics.SyncPlaces();
        for (int i = first; i <= last; i++) level.ApplySpawnStabilization(level.StageRoot(i));
    }

    /// <summary>Freezes the active stages behind the current one until their turn.</summary>
    public void ParkStages(Level level, int first, int last)
    {
        // A wider window may have shown more of them.
        while (last + 1 < level.StageCount && m_parkedBodies.ContainsKey(level.StageRoot(last + 1))) last++;
        Level.HeldStage = first <= last ? level.StageRoot(first) : null;
        Level.LaterStages.Clear();
        for (int i = first; i <= last; i++)
        {
            var stage = level.StageRoot(i);
            if (i > first) Level.LaterStages.Add(stage);
            if (m_parkedBodies.TryAdd(stage, [])) FreezeBodies(stage, m_parkedBodies[stage]);
        }
    }

    /// <summary>Freezes a stage that is about to move; one that has been waiting is frozen already.</summary>
    public void Freeze(SceneObject stage)
    {
        if (m_parkedBodies.Remove(stage, out var parked)) m_frozenBodies.AddRange(parked);
        else FreezeBodies(stage, m_frozenBodies);
    }

    public void Forget()
    {
        m_frozenBodies.Clear();
        m_parkedBodies.Clear();
    }

    static void FreezeBodies(SceneObject stage, List<FrozenBody> into)
    {
        foreach (var body in BodiesOf(stage))
        {
            into.Add(new FrozenBody(body, body.IsKinematic, body.IsInterpolated));
            body.Velocity = body.AngularVelocity = Vector3.Zero;
            (body.IsKinematic, body.IsInterpolated) = (true, false);
        }

        s_bodyBuffer.Clear();
    }

    public void ThawBodies()
    {
        foreach (var (body, wasKinematic, wasInterpolated) in m_frozenBodies)
        {
            if (body == null) continue;
            body.IsInterpolated = wasInterpolated;
            if (wasKinematic) continue;
            body.IsKinematic = false;
            body.WakeUp();
        }

        m_frozenBodies.Clear();
    }

    /// <summary>A stage that leaves is drawn where it is, or its toys would lag behind the tables.</summary>
    public static void CarryBodies(SceneObject stage)
    {
        foreach (var body in BodiesOf(stage)) body.IsInterpolated = false;
        s_bodyBuffer.Clear();
    }

    /// <summary>The list is reused by the next call.</summary>
    static List<Rigidbody> BodiesOf(SceneObject stage)
    {
        s_bodyBuffer.Clear();
        stage.GetAllBelow(s_bodyBuffer, includeInactive: true);
        return s_bodyBuffer;
    }
}

/// <summary>A body that is held still, with its previous settings.</summary>
readonly record struct FrozenBody(Rigidbody Body, bool WasKinematic, bool WasInterpolated);
