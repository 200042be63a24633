using System.Numerics;
using Core.Boosters;
using Engine.Dynamics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Finds out whether the world has come to rest: toys, also on tables that move, and what may still hit them.</summary>
sealed class SettleWatch(LevelController level)
{
    const float SettleSupportCastRadius = 0.2f;
    const float SettleSupportCastDistance = 50;

    int m_platformMask = -1;

    /// <summary>Where the toys stood when the world last moved. Slow drift adds up against it.</summary>
    Dictionary<Obstacle, SettlePose> m_settleAnchors = [];

    Dictionary<Obstacle, SettlePose> m_settleScratch = [];

    public void Begin() => m_settleAnchors.Clear();

    public bool IsWorldAtRest(List<Obstacle> obstacles) =>
        AreObstaclesSettled(obstacles) && !BarrageBomb.AnyLeft
        && (BallController.Instance == null || !BallController.Instance.HasBallInPlay);

    public bool AreObstaclesSettled(List<Obstacle> obstacles)
    {
        if (m_platformMask == -1) m_platformMask = Layers.Mask("Ground", "LevelPlatform", "BallPlatform");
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
        var platform = FindSupport(center);
        if (platform == null) return false;
        var toPlatform = Quaternion.Inverse(platform.FrameRotation);
        var pose = new SettlePose(
            platform, Vector3.Transform(center - platform.FramePosition, toPlatform), toPlatform * body.Rotation);
        m_settleScratch[obstacle] = pose;
        return m_settleAnchors.TryGetValue(obstacle, out var anchor) && IsNear(pose, anchor);
    }

    Platform? FindSupport(Vector3 center)
    {
        const float Radius = SettleSupportCastRadius, Distance = SettleSupportCastDistance;
        bool isHit = Physics.SphereCast(center, Radius, -Vector3.UnitY, out var hit, Distance, m_platformMask);
        return isHit ? hit.Collider.Owner.GetAbove<Platform>() : null;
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

/// <summary>Where a toy stands on a platform that may itself be moving.</summary>
readonly record struct SettlePose(Platform Platform, Vector3 LocalPos, Quaternion LocalRot);
