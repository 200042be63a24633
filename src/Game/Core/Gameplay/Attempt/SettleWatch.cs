using System.Numerics;
using Core.Boosters;
using Engine.Dynamics;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>
/// Finds out whether the world has come to rest: toys, also on tables that move, and what may still hit them. Toys that tremble on a
/// lift never do, so it also knows for how long nothing has fallen.
/// </summary>
sealed class SettleWatch(LevelController level)
{
    const float SettleSupportCastRadius = 0.2f;
    const float SettleSupportCastDistance = 50;

    /// <summary>A toy that comes down by this much, seen from its table, has fallen. Half a toy's height.</summary>
    const float FallHeight = 0.5f;

    /// <summary>The highest that each toy stood above its table since it last fell.</summary>
    readonly Dictionary<Obstacle, StandingHeight> m_heights = [];

    int m_platformMask = -1;
    int m_toysLeft;

    /// <summary>Where the toys stood when the world last moved. Slow drift adds up against it.</summary>
    Dictionary<Obstacle, SettlePose> m_settleAnchors = [];

    Dictionary<Obstacle, SettlePose> m_settleScratch = [];

    /// <summary>Seconds since a toy was cleared or fell, or a bomb was still to go off.</summary>
    public float QuietSeconds { get; private set; }

    public void Begin()
    {
        m_settleAnchors.Clear();
        m_heights.Clear();
        QuietSeconds = 0;
    }

    /// <summary>To be called in each frame of the wait.</summary>
    public void CountQuietTime(List<Obstacle> obstacles) =>
        QuietSeconds = HasAnyFallen(obstacles) || BarrageBomb.AnyLeft ? 0 : QuietSeconds + Time.Delta;

    public bool IsWorldAtRest(List<Obstacle> obstacles) =>
        AreObstaclesSettled(obstacles) && !BarrageBomb.AnyLeft
        && (BallController.Instance == null || !BallController.Instance.HasBallInPlay);

    public bool AreObstaclesSettled(List<Obstacle> obstacles)
    {
        m_settleScratch.Clear();
        bool isSettled = true;
        for (int i = 0; i < obstacles.Count; i++)
        {
            var obstacle = obstacles[i];
            if (obstacle == null) continue;
            if (obstacle.Owner.Position.Y < level.KillY) obstacle.FallOff();
            else isSettled &= IsSettled(obstacle);
        }

        if (!isSettled) (m_settleAnchors, m_settleScratch) = (m_settleScratch, m_settleAnchors);
        return isSettled;
    }

    bool IsSettled(Obstacle obstacle)
    {
        var body = obstacle.Body;
        if (obstacle.Completed || body == null || body.IsSleeping) return true;
        if (!obstacle.IsTouchingAnything()) return false;
        var center = body.WorldCenterOfMass;

        // At the end of a lift's travel all seems at rest, yet its next turn may shake off what sticks out.
        var platform = FindSupport(center, orNearest: !Platform.Alive.Any(static table => table.MovesVertically));
        if (platform == null) return false;
        var toPlatform = Quaternion.Inverse(platform.FrameRotation);
        var pose = new SettlePose(
            platform, Vector3.Transform(center - platform.FramePosition, toPlatform), toPlatform * body.Rotation);
        m_settleScratch[obstacle] = pose;
        return m_settleAnchors.TryGetValue(obstacle, out var anchor) && IsNear(pose, anchor);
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
            if (body != null && !body.IsSleeping) hasFallen |= HasFallen(obstacle, body.WorldCenterOfMass);
        }

        hasFallen |= left != m_toysLeft;
        m_toysLeft = left;
        return hasFallen;
    }

    bool HasFallen(Obstacle obstacle, Vector3 center)
    {
        var table = FindSupport(center, orNearest: true);
        float height = table != null ? center.Y - table.FramePosition.Y : center.Y;
        bool isKnown = m_heights.TryGetValue(obstacle, out var highest) && highest.Table == table;
        if (isKnown && height <= highest.Height && height > highest.Height - FallHeight) return false;
        m_heights[obstacle] = new StandingHeight(table, height);
        return isKnown && height < highest.Height;
    }

    /// <summary>The table under a toy. A toy that sticks out over the edge rides the nearest one.</summary>
    Platform? FindSupport(Vector3 center, bool orNearest)
    {
        if (m_platformMask == -1) m_platformMask = Layers.Mask("Ground", "LevelPlatform", "BallPlatform");
        const float Radius = SettleSupportCastRadius, Distance = SettleSupportCastDistance;
        bool isHit = Physics.SphereCast(center, Radius, -Vector3.UnitY, out var hit, Distance, m_platformMask);
        var below = isHit ? hit.Collider.Owner.GetAbove<Platform>() : null;
        return below != null || !orNearest ? below : Platform.Alive.MinBy(table => MathF.Abs(table.FramePosition.X - center.X));
    }

    bool IsNear(in SettlePose pose, in SettlePose anchor)
    {
        float drift = level.SettleLinearThreshold * level.SettleHoldTime;
        float turn = level.SettleAngularThreshold * level.SettleHoldTime * Angles.ToDegrees;
        return pose.Platform == anchor.Platform
            && Vector3.DistanceSquared(pose.LocalPos, anchor.LocalPos) <= drift * drift
            && Angles.Between(pose.LocalRot, anchor.LocalRot) <= turn;
    }
}

/// <summary>How high a toy is above its table, or above the ground where there is none.</summary>
readonly record struct StandingHeight(Platform? Table, float Height);

/// <summary>Where a toy stands on a platform that may itself be moving.</summary>
readonly record struct SettlePose(Platform Platform, Vector3 LocalPos, Quaternion LocalRot);
