/*
 * Simulates the bodies in the water, one physics step at a time. OnPhysicsStep advances the clock,
 * lets approaching bodies enter, and then calls Float for each floater, which applies drag and
 * lift or returns false. In that case Sink removes the floater and notifies its toy or ball. The
 * list of floaters and the set of tracked bodies have to change together, which RemoveFloater sees
 * to.
 */
using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Bodies in the water: braked, buoyed up, and removed once they have sunk.</summary>
public sealed partial class WaterSurface
{
    /// <summary>The largest share of a velocity that drag removes in one step.</summary>
    const float MaxDragShare = 0.9f;

    readonly List<Floater> m_floaters = new(32);
    readonly HashSet<Rigidbody> m_tracked = [];

    /// <summary>Seconds of physics; it stands still while a lost level is frozen.</summary>
    float m_clock;

    public int FloaterCount => m_floaters.Count;

    public override void OnPhysicsStep()
    {
        if (Physics.IsSteppedByScript) return;
        m_clock += Time.PhysicsStep;
        WatchApproaching();
        // Runs backwards because RemoveFloater takes the current entry out of the list.
        for (int i = m_floaters.Count - 1; i >= 0; i--)
        {
            var floater = m_floaters[i];
            if (floater.Who.IsGone) RemoveFloater(i);
            else if (!Float(floater)) Sink(i);
        }
    }

    /// <summary>False once the body has sunk.</summary>
    bool Float(Floater floater)
    {
        if (floater.SplashPending) UpdatePendingSplash(floater);
        var (who, body) = (floater.Who, floater.Who.Body);
        var center = body.WorldCenterOfMass;
        // Depth is that of the centre of mass, positive below the surface and negative above it.
        float depth = m_surfaceHeight - center.Y, half = floater.HalfHeightNow(), age = m_clock - floater.EnteredAt;
        if (depth >= m_volumeDepth) return false;
        if (who.Ball != null || who.Obstacle != null)
        {
            if (m_maxFloatTime > 0 && age >= m_maxFloatTime) return false;
            // Counts only when the top is under water and has also left the screen at the bottom.
            // Loose pieces skip this and the time limit, and go by depth alone.
            if (depth > half && IsBelowScreen(center + half * Vector3.UnitY)) return false;
        }

        if (who.IsMajor) ApplySinkFade(floater, age);
        // The share of the height under water: with a half height of 0.4, a depth of 0.2 gives 0.6
        // / 0.8 = 0.75, and a depth of -0.4 gives 0.
        float submerged = Math.Clamp((depth + half) / (2 * half), 0, 1);
        if (submerged <= 0) return true;

        var velocity = body.Velocity;
        float linear = (who.IsMajor ? 1 : m_pieceDragMultiplier) * LinearDragRate(depth, half);
        float angular = submerged * (who.Kind == FloaterKind.Obstacle ? m_obstacleAngularDrag : m_angularDrag);
        // Without the cap, a step of 0.02 s at a rate of 100 would remove twice the velocity and
        // reverse it.
        body.Velocity = velocity * (1 - MathF.Min(MaxDragShare, Time.PhysicsStep * linear));
        body.AngularVelocity *= 1 - MathF.Min(MaxDragShare, Time.PhysicsStep * angular);
        if (!who.IsMajor) return true;

        // As an acceleration, the lift doesn't depend on mass. Pieces returned above and get none,
        // so they sink.
        body.AddForce(-Physics.Gravity * submerged * Buoyancy(who.Kind, age), ForceMode.Acceleration);
        if (m_bobRippleInterval > 0 && m_clock >= floater.NextRippleAt && depth < half)
        {
            bool isMoving = velocity.LengthSquared() > 0.25f;
            floater.NextRippleAt = m_clock + m_bobRippleInterval * (isMoving ? 1 : 3);
            Ripple(OnSurface(center), Math.Clamp(2 * half, 0.6f, 2.5f) * (isMoving ? 1 : 0.7f));
        }

        return true;
    }

    /// <summary>The lift of a body that is wholly under water, as a share of its weight.</summary>
    float Buoyancy(FloaterKind kind, float age)
    {
        // Goes from 0 to 1 once the float time is over: with a float time of 3, a waterlog time of
        // 2 and an age of 4, it is 0.5. Without a waterlog time it jumps to 1.
        float soaked = age <= m_floatTime ? 0 : m_waterlogTime > 0 ? MathF.Min((age - m_floatTime) / m_waterlogTime, 1) : 1;
        // A submersion of 0.5 gives a lift of 2, which carries the body's weight when half of it
        // is under water.
        float lift = float.Lerp(1 / MathF.Max(0.1f, m_floatSubmersion), m_settledBuoyancy, soaked);
        return kind == FloaterKind.Obstacle ? float.Lerp(m_settledBuoyancy, lift, Math.Clamp(m_obstacleBob, 0, 1)) : lift;
    }

    /// <summary>The mean drag over the part of a body that is under water.</summary>
    float LinearDragRate(float depth, float halfHeight)
    {
        float bottom = depth + halfHeight, top = MathF.Max(0, depth - halfHeight), span = bottom - top;
        if (span <= 0) return 0;
        // Splits the submerged part at the entry depth, each side having its own drag. From 0.5 to
        // 1.5 with an entry depth of 1, both count half. The ramp softens first contact, when the
        // span is still short.
        float split = Math.Clamp(m_entryDepth, top, bottom), ramp = MathF.Min(span / MathF.Max(0.01f, m_contactRamp), 1);
        return (m_mainLinearDrag * (bottom - split) + m_entryLinearDrag * (split - top)) / span * ramp;
    }

    void ApplySinkFade(Floater floater, float age)
    {
        if (m_sinkFade.Keys.Length == 0) return;
        float alpha = Math.Clamp(m_sinkFade.Evaluate(age / MathF.Max(0.01f, m_sinkFadeDuration)), 0, 1);
        // Compares with the last alpha applied, so slow changes add up until they show. The fader
        // is thus created only when first needed.
        if (MathF.Abs(alpha - floater.Alpha) < 1 / 255f) return;
        if (floater.Fader == null)
        {
            floater.Fader = new BrokenPieceFader();
            var (ball, obstacle) = (floater.Who.Ball, floater.Who.Obstacle);
            if (ball != null) floater.Fader.Add(ball.BodyRenderer, writeDepth: true);
            else if (obstacle != null && obstacle.RendererRoot != null)
                floater.Fader.AddHierarchy(obstacle.RendererRoot, writeDepth: true);
        }

        floater.Alpha = alpha;
        floater.Fader.SetAlpha(alpha, shadowCutoffAlpha: 0);
    }

    void Sink(int index)
    {
        // Read before the removal, after which the index points to another floater or past the
        // end.
        var who = m_floaters[index].Who;
        RemoveFloater(index);
        if (who.Obstacle != null) who.Obstacle.FallOff();
        else if (who.Ball != null) who.Ball.NotifySunkOffscreen();
    }

    void RemoveFloater(int index)
    {
        // A splash still on hold plays now, as nothing would release it later.
        PlayHeldSplash(m_floaters[index]);
        m_tracked.Remove(m_floaters[index].Who.Body);
        m_floaters.RemoveAt(index);
    }

    bool IsBelowScreen(Vector3 point)
    {
        var camera = ArenaSpace.Camera;
        return camera != null && camera.WorldToViewport(point) is { Z: > 0 } seen && seen.Y < -m_offscreenMargin;
    }

    sealed class Floater(Faller who)
    {
        public Faller Who { get; } = who;

        /// <summary>Used for bodies other than toys.</summary>
        public float HalfHeight { get; set; }

        /// <summary>Used for toys, whose height depends on their rotation.</summary>
        public Vector3? HalfExtents { get; set; }

        public float EnteredAt { get; init; }

        public float NextRippleAt { get; set; }

        public BrokenPieceFader? Fader { get; set; }

        public float Alpha { get; set; } = 1;

        public Vector3 EntryVelocity { get; init; }

        public int SplashLength { get; init; }

        /// <summary>The body landed flat, and its splash waits until its middle is about to go under.</summary>
        public bool SplashPending { get; set; }

        public Vector3 PendingAt { get; set; }

        public float HalfHeightNow()
        {
            if (HalfExtents is not { } half) return HalfHeight;
            // World up in the body's own frame, so that the dot product gives the height as it is
            // turned now. Half extents of (0.5, 1, 0.5) give 1 upright and 0.5 lying on the side.
            var up = Vector3.Transform(Vector3.UnitY, Quaternion.Conjugate(Who.Body.Rotation));
            return MathF.Max(0.05f, Vector3.Dot(Vector3.Abs(up), half));
        }
    }
}
