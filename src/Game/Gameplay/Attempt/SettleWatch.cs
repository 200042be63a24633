using System.Numerics;
using Core.Boosters;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Finds out whether the world has come to rest: toys, also on tables that move, and what may still hit them. A toy may stick out far
/// over its table's edge, lie on two tables or hang from a rope, so it is seen from the ground and from every table: if it keeps its
/// place from one of them, it rests.
/// </summary>
sealed class SettleWatch(LevelController level)
{
    /// <summary>The tables, and null for the ground.</summary>
    readonly List<Platform?> m_views = [];

    /// <summary>All that the level consists of.</summary>
    readonly List<Entity> m_entities = [];

    /// <summary>Where the toys stood when the world last moved. Slow drift adds up against it.</summary>
    Dictionary<Sight, SettlePose> m_settleAnchors = [];

    Dictionary<Sight, SettlePose> m_settleScratch = [];

    public void Begin()
    {
        m_settleAnchors.Clear();
        m_views.Clear();
        m_views.Add(null);
        m_views.AddRange(Platform.Alive);
        m_entities.Clear();
        level.CurrentLevel!.Owner.GetAllBelow(m_entities);
    }

    public bool IsWorldAtRest(List<Obstacle> obstacles) =>
        AreObstaclesSettled(obstacles) && !BarrageBomb.AnyLeft
        && (BallController.Instance == null || !BallController.Instance.HasBallInPlay)
        && !m_entities.Exists(static entity => entity != null && entity.WillHitToys);

    public bool AreObstaclesSettled(List<Obstacle> obstacles)
    {
        m_settleScratch.Clear();
        bool isSettled = true;
        for (int i = 0; i < obstacles.Count; i++)
        {
            if (obstacles[i] != null) isSettled &= IsSettled(obstacles[i]);
        }

        if (!isSettled) (m_settleAnchors, m_settleScratch) = (m_settleScratch, m_settleAnchors);
        return isSettled;
    }

    bool IsSettled(Obstacle obstacle)
    {
        var body = obstacle.Body;
        if (obstacle.Completed || body == null || body.IsSleeping) return true;
        bool isSettled = false;
        foreach (var table in m_views)
        {
            var sight = new Sight(obstacle, table);
            var pose = sight.PoseOf(body);
            m_settleScratch[sight] = pose;
            isSettled |= m_settleAnchors.TryGetValue(sight, out var anchor) && IsNear(pose, anchor);
        }

        return isSettled;
    }

    bool IsNear(in SettlePose pose, in SettlePose anchor)
    {
        float drift = level.SettleLinearThreshold * level.SettleHoldTime;
        float turn = level.SettleAngularThreshold * level.SettleHoldTime * Angles.ToDegrees;
        return Vector3.DistanceSquared(pose.LocalPos, anchor.LocalPos) <= drift * drift
            && Angles.Between(pose.LocalRot, anchor.LocalRot) <= turn;
    }
}

/// <summary>A toy as seen from a table, or from the ground.</summary>
readonly record struct Sight(Obstacle Toy, Platform? Table)
{
    public SettlePose PoseOf(Rigidbody body)
    {
        if (Table == null) return new SettlePose(body.WorldCenterOfMass, body.Rotation);
        var toTable = Quaternion.Inverse(Table.FrameRotation);
        return new SettlePose(Vector3.Transform(body.WorldCenterOfMass - Table.FramePosition, toTable), toTable * body.Rotation);
    }
}

/// <summary>Where a toy stands, seen from a table that may itself be moving.</summary>
readonly record struct SettlePose(Vector3 LocalPos, Quaternion LocalRot);
