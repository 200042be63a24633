/*
 * Delays the offer of more moves until the toys have come to rest or MaxSettleTime is over, since
 * a toy that still falls may win the level. WaitForSettleThenFail asks AreObstaclesSettled once a
 * frame, which compares each toy's pose on its platform with a stored anchor. When the wait ends
 * without a win, OfferMoreMoves reports the stop, halts the physics and opens the offer.
 */
using System.Collections;
using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>The moves are spent: what still falls may win, so the world comes to rest before more moves are offered.</summary>
public sealed partial class LevelController
{
    const float SettleSupportCastRadius = 0.2f;
    const float SettleSupportCastDistance = 50;

    Routine? m_settleRoutine;
    /// <summary>
    /// -1 until the first check looks the layers up.
    /// </summary>
    int m_platformMask = -1;

    /// <summary>Where the toys stood when the world last moved. Slow drift adds up against it.</summary>
    Dictionary<Obstacle, SettlePose> m_settleAnchors = [];

    Dictionary<Obstacle, SettlePose> m_settleScratch = [];

    IEnumerator WaitForSettleThenFail()
    {
        float elapsed = 0, settledFor = 0;
        lastLevelState = LastPlayedLevelState.Lose;
        m_settleAnchors.Clear();
        while (elapsed < MaxSettleTime)
        {
            if (m_success) yield break;
            elapsed += Time.Delta;
            // One unsettled frame sets the time at rest back to 0, so the rest must be unbroken
            // for SettleHoldTime.
            settledFor = elapsed >= MinSettleDelay && AreObstaclesSettled() ? settledFor + Time.Delta : 0;
            if (settledFor >= SettleHoldTime) break;
            yield return null;
        }

        // The check above may have cleared the last toy just before the loop ended, so the win is
        // tested again.
        if (m_success) yield break;
        m_settleRoutine = null;
        OfferMoreMoves();
    }

    void OfferMoreMoves()
    {
        // From here on NotifyGroundHit still counts toys, but starts neither a transition nor a
        // win.
        m_failPending = true;
        SendLevelEnd(LevelEndReason.OutOfMoves);
        HaltObstaclePhysics();
        PausePhysicsForFail();
        if (UIController.Instance != null) UIController.Instance.ShowAddMoves(true);
        else m_log.LogWarning("Out of moves with no UIController (direct playtest): level stopped — Y restarts the level.");
    }

    void StopSettling()
    {
        if (m_settleRoutine != null) m_settleRoutine.Stop();
        m_settleRoutine = null;
    }

    bool AreObstaclesSettled()
    {
        if (m_platformMask == -1) m_platformMask = Layers.Mask("Ground", "LevelPlatform", "BallPlatform");
        m_settleScratch.Clear();
        bool isSettled = true;
        // Doesn't stop at the first moving toy, because the poses gathered here may become the
        // anchors for all of them.
        for (int i = 0; i < m_obstacles.Count; i++)
        {
            var obstacle = m_obstacles[i];
            if (obstacle == null) continue;
            if (obstacle.Owner.Position.Y < KillY) obstacle.FallOff();
            else isSettled &= IsSettled(obstacle);
        }

        // Anchors are replaced only after movement. With a limit of 0.05, a drift of 0.02 a check
        // passes twice and fails at 0.06; fresh anchors each time would never notice it.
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
        // Measured in the platform's own frame, so a toy that rides a moving platform can count as
        // at rest.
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
        // The speed limits become distances over the hold time: 0.1 * 0.5 gives 0.05 units, and
        // 0.2 * 0.5 radians gives about 5.7 degrees.
        float drift = SettleLinearThreshold * SettleHoldTime, turn = SettleAngularThreshold * SettleHoldTime * Angles.ToDegrees;
        return pose.Platform == anchor.Platform
            && Vector3.DistanceSquared(pose.LocalPos, anchor.LocalPos) <= drift * drift
            && Angles.Between(pose.LocalRot, anchor.LocalRot) <= turn;
    }
}
