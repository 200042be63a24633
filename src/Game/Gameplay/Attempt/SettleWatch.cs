using System.Numerics;
using Core.Boosters;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Finds out whether the world has come to rest: toys, also on tables that move, and what may still hit them. A toy may stick out far
/// over its table's edge, lie on two tables or hang from a rope, so it is seen from the ground and from every table: if it keeps its
/// place from one of them, it rests. Toys that tremble on a lift never do, so this also knows for how long nothing has fallen.
/// </summary>
sealed class SettleWatch(LevelController level)
{
    /// <summary>A toy that comes down by this much, seen from everywhere, has fallen. Half a toy's height.</summary>
    const float FallHeight = 0.5f;

    /// <summary>The highest that each toy stood since it last fell.</summary>
    readonly Dictionary<Sight, float> m_heights = [];

    /// <summary>The tables, and null for the ground.</summary>
    readonly List<Platform?> m_views = [];

    /// <summary>All that the level consists of.</summary>
    readonly List<Entity> m_entities = [];

    int m_toysLeft;

    /// <summary>Where the toys stood when the world last moved. Slow drift adds up against it.</summary>
    Dictionary<Sight, SettlePose> m_settleAnchors = [];

    Dictionary<Sight, SettlePose> m_settleScratch = [];

    /// <summary>Seconds since a toy was cleared or fell, or a bomb was still to go off.</summary>
    public float QuietSeconds { get; private set; }

    public void Begin()
    {
        m_settleAnchors.Clear();
        m_heights.Clear();
        m_views.Clear();
        m_views.Add(null);
        m_views.AddRange(Platform.Alive);
        m_entities.Clear();
        level.CurrentLevel!.Owner.GetAllBelow(m_entities);
        QuietSeconds = 0;
    }

    /// <summary>To be called in each frame of the wait.</summary>
    public void CountQuietTime(List<Obstacle> obstacles) =>
        QuietSeconds = HasAnyFallen(obstacles) || BarrageBomb.AnyLeft ? 0 : QuietSeconds + Time.Delta;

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

    bool HasAnyFallen(List<Obstacle> obstacles)
    {
        int left = 0;
        bool hasFallen = false;
        for (int i = 0; i < obstacles.Count; i++)
        {
            var obstacle = obstacles[i];
            if (obstacle == null || obstacle.Completed) continue;
            left++;
            var body = obstacle.Body;
            if (body != null && !body.IsSleeping) hasFallen |= HasFallen(obstacle, body);
        }

        hasFallen |= left != m_toysLeft;
        m_toysLeft = left;
        return hasFallen;
    }

    bool HasFallen(Obstacle obstacle, Rigidbody body)
    {
        bool hasFallen = true;
        foreach (var table in m_views)
        {
            var sight = new Sight(obstacle, table);
            float height = sight.HeightOf(body);
            if (!m_heights.TryGetValue(sight, out float highest)) highest = height;
            hasFallen &= height <= highest - FallHeight;
            m_heights[sight] = MathF.Max(height, highest);
        }

        if (!hasFallen) return false;
        foreach (var table in m_views) m_heights.Remove(new Sight(obstacle, table));
        return true;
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
    public float HeightOf(Rigidbody body) => body.WorldCenterOfMass.Y - (Table != null ? Table.FramePosition.Y : 0);

    public SettlePose PoseOf(Rigidbody body)
    {
        if (Table == null) return new SettlePose(body.WorldCenterOfMass, body.Rotation);
        var toTable = Quaternion.Inverse(Table.FrameRotation);
        return new SettlePose(Vector3.Transform(body.WorldCenterOfMass - Table.FramePosition, toTable), toTable * body.Rotation);
    }
}

/// <summary>Where a toy stands, seen from a table that may itself be moving.</summary>
readonly record struct SettlePose(Vector3 LocalPos, Quaternion LocalRot);
