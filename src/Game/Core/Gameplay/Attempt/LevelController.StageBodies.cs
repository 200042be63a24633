using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Activates stages, and freezes their bodies while they wait or are moved.</summary>
public sealed partial class LevelController
{
    static readonly List<Rigidbody> s_bodyBuffer = new(256);

    /// <summary>The frozen bodies of the stages that are being moved.</summary>
    readonly List<FrozenBody> m_frozenBodies = [];

    /// <summary>The frozen bodies of each stage that waits for its turn.</summary>
    readonly Dictionary<SceneObject, List<FrozenBody>> m_parkedBodies = [];

    /// <summary>The frame's delta time; 0 while physics is paused.</summary>
    float StageDelta => m_physicsPausedByFail ? 0 : Time.Delta;

    static void ActivateStage(Level level, SceneObject stage)
    {
        if (stage.ActiveSelf) return;
        foreach (var obstacle in stage.GetAllBelow<Obstacle>(includeInactive: true)) obstacle.ResetContactState();
        PhysicsHelpers.LowColliderQuality = level.PhysicsQuality == LevelPhysicsQuality.Medium;
        stage.SetActive(true);
    }

    /// <summary>The second stage waits beside the first, where the player sees it.</summary>
    async Promise ParkNextStageAsync(Level level)
    {
        if (level == null || !level.IsMultiStage || level != m_currentLevel || level.StageRoot(1).ActiveSelf) return;
        int last = LastStageInSight(level, 1);
        WakeStages(level, 1, last);
        await Promise.Yield();
        if (level == m_currentLevel && m_stageIndex == 0) ParkStages(level, 1, last);
    }

    static void WakeStages(Level level, int first, int last)
    {
        for (int i = first; i <= last; i++) ActivateStage(level, level.StageRoot(i));
        Physics.SyncPlaces();
        for (int i = first; i <= last; i++) level.ApplySpawnStabilization(level.StageRoot(i));
    }

    /// <summary>Freezes the active stages behind the current one until their turn.</summary>
    void ParkStages(Level level, int first, int last)
    {
        Core.Gameplay.Level.HeldStage = first <= last ? level.StageRoot(first) : null;
        Core.Gameplay.Level.LaterStages.Clear();
        for (int i = first; i <= last; i++)
        {
            var stage = level.StageRoot(i);
            if (i > first) Core.Gameplay.Level.LaterStages.Add(stage);
            if (m_parkedBodies.TryAdd(stage, [])) FreezeBodies(stage, m_parkedBodies[stage]);
        }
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

    void ThawBodies()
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
    static void CarryBodies(SceneObject stage)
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

    async Promise HoldAsync(float seconds)
    {
        for (float held = 0; held < seconds;)
        {
            held += StageDelta;
            await Promise.Yield();
        }
    }

    IEnumerator HoldSeconds(float seconds)
    {
        for (float held = 0; held < seconds;)
        {
            held += StageDelta;
            yield return null;
        }
    }
}
