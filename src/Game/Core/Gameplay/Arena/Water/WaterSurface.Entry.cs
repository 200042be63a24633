/*
 * Follows bodies from the trigger box down to the surface and hands them over to the floaters.
 * OnTriggerEnter keeps one Approaching record per rigidbody, however many colliders it has, and
 * WatchApproaching checks the record's lowest collider until it reaches the surface. EnterWater
 * then makes the splash unless an early one was made, tells the ball or toy, slows the body and
 * starts tracking it. A tracked body is ignored by the trigger, so it can't enter twice.
 */
using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Bodies on their way into the water: a trigger box notices them a little above the surface.</summary>
public sealed partial class WaterSurface
{
    /// <summary>
    /// Holds the same records as the dictionary below; both are filled in OnTriggerEnter and
    /// emptied through Forget, and must stay in step.
    /// </summary>
    readonly List<Approaching> m_approaching = new(16);
    readonly Dictionary<Rigidbody, Approaching> m_approachingByBody = [];
    int m_brokenPiecesLayer = -1;

    enum FloaterKind { Ball, Obstacle, Piece, Other }

    public override void OnTriggerEnter(Collider other)
    {
        var body = other.Body;
        if (body == null || body.IsKinematic || m_tracked.Contains(body)) return;
        if (!m_approachingByBody.TryGetValue(body, out var record))
        {
            m_approachingByBody[body] = record = new Approaching(Classify(body));
            m_approaching.Add(record);
        }

        // A body's first collider may give no usable shape, so later ones get a try until a box or
        // cylinder is found.
        if (record.Geometry.Shape is LandingShape.None or LandingShape.Other)
            record.Geometry = LandingGeometry.Resolve(other, body);
        if (!record.Colliders.Contains(other)) record.Colliders.Add(other);
        // A collider that already reaches the surface enters at once; otherwise WatchApproaching
        // takes over.
        if (other.Bounds.Min.Y > m_surfaceHeight) return;
        Forget(record);
        EnterWater(record, other);
    }

    public override void OnTriggerExit(Collider other)
    {
        var body = other != null ? other.Body : null;
        if (body == null || !m_approachingByBody.TryGetValue(body, out var record)) return;
        record.Colliders.Remove(other!);
        // The body is forgotten only when its last collider has left, and then without entering
        // the water.
        if (record.Colliders.Count == 0) Forget(record);
    }

    Faller Classify(Rigidbody body)
    {
        if (body.Owner.TryGet<Ball>(out var ball)) return new Faller(body, FloaterKind.Ball, ball, null);
        if (body.Owner.TryGet<Obstacle>(out var obstacle)) return new Faller(body, FloaterKind.Obstacle, null, obstacle);
        return new Faller(body, body.Owner.Layer == m_brokenPiecesLayer ? FloaterKind.Piece : FloaterKind.Other, null, null);
    }

    void Forget(Approaching record)
    {
        m_approachingByBody.Remove(record.Who.Body);
        m_approaching.Remove(record);
    }

    void WatchApproaching()
    {
        // Runs backwards because Forget removes the current record from the list.
        for (int i = m_approaching.Count - 1; i >= 0; i--)
        {
            var record = m_approaching[i];
            float bottom = 0;
            // Null if the body is gone, has become kinematic or has no enabled collider left; such
            // a record is dropped without entering the water.
            var lowest = record.Who.IsGone || record.Who.Body.IsKinematic ? null : record.LowestCollider(out bottom);
            if (lowest != null && bottom > m_surfaceHeight)
            {
                if (!record.Splashed) SplashEarly(record, lowest, bottom);
                continue;
            }

            Forget(record);
            if (lowest != null) EnterWater(record, lowest);
        }
    }

    void EnterWater(Approaching record, Collider collider)
    {
        var (who, body) = (record.Who, record.Who.Body);
        if (m_tracked.Contains(body)) return;
        // The entry velocity is taken here, before Slam reduces it, because the toy's impact below
        // is judged by it.
        var floater = new Floater(who)
        {
            EnteredAt = m_clock,
            NextRippleAt = m_clock + m_bobRippleInterval,
            EntryVelocity = body.Velocity,
            SplashLength = SplashLength(who),
        };
        if (!record.Splashed) SplashOrHold(floater, record.Geometry, collider);
        if (who.Obstacle != null)
        {
            if (!who.Obstacle.EnterWater(floater.EntryVelocity.Length(), m_breakOnImpact, m_explodersDetonate))
            {
                // A toy that returns false never becomes a floater, so no later step would release
                // its held splash; it has to play now.
                PlayHeldSplash(floater);
                return;
            }

            floater.HalfExtents = Vector3.Max(new Vector3(0.05f), SizeOf(who.Obstacle) / 2);
        }
        else
        {
            if (who.Ball != null) who.Ball.EnterWater();
            // The minimum keeps the half height above zero, since Float divides by it. A ball with
            // an extent of 0.3 counts as 0.4.
            floater.HalfHeight = MathF.Max(who.Ball != null ? 0.4f : 0.1f, collider.Bounds.Extents.Y);
        }

        Slam(body);
        m_tracked.Add(body);
        m_floaters.Add(floater);
        if (floater.SplashPending) UpdatePendingSplash(floater);
    }

    void Slam(Rigidbody body)
    {
        if (m_entrySlam <= 0 && m_entrySlamHorizontal <= 0) return;
        float sideways = 1 - m_entrySlamHorizontal;
        // Only a fall is braked vertically: with a slam of 0.6, a speed of -10 becomes -4, while
        // +10 stays. The horizontal share applies in both directions.
        body.Velocity *= new Vector3(sideways, body.Velocity.Y < 0 ? 1 - m_entrySlam : 1, sideways);
    }

    /// <summary>
    /// A mirrored object has a negative scale, which mustn't give a negative size.
    /// </summary>
    static Vector3 SizeOf(Obstacle obstacle) => Vector3.Abs(obstacle.Owner.LossyScale) * obstacle.Size;

    /// <summary>A body that meets the water, and what it is.</summary>
    readonly record struct Faller(Rigidbody Body, FloaterKind Kind, Ball? Ball, Obstacle? Obstacle)
    {
        public bool IsGone => Body == null || !Body.Owner.IsActive;

        /// <summary>Balls and toys float, fade and make the large splashes.</summary>
        public bool IsMajor => Kind is FloaterKind.Ball or FloaterKind.Obstacle;
    }

    sealed class Approaching(Faller who)
    {
        public Faller Who { get; } = who;

        /// <summary>The body's colliders that are inside the trigger box.</summary>
        public List<Collider> Colliders { get; } = new(4);

        public bool Splashed { get; set; }

        public LandingGeometry Geometry { get; set; }

        public Collider? LowestCollider(out float bottom)
        {
            Collider? lowest = null;
            bottom = float.PositiveInfinity;
            // Runs backwards so that destroyed or disabled colliders can be removed on the way. If
            // none remain, the result is null and bottom stays infinite.
            for (int i = Colliders.Count - 1; i >= 0; i--)
            {
                var collider = Colliders[i];
                if (collider == null || !collider.IsActiveAndEnabled) Colliders.RemoveAt(i);
                else if (collider.Bounds.Min.Y is var y && y < bottom) (lowest, bottom) = (collider, y);
            }

            return lowest;
        }
    }
}
