/*
 * Corrects node positions against terrain, colliders and the rope itself. Simulate calls
 * ResolveCollisions in each solver pass, after the length and tie constraints, so a contact can be
 * corrected several times in a step. Speed is implied by Position and PrevPosition, so moving just
 * Position also changes the speed. Colliders that aren't mesh colliders go through PushApart,
 * which also pushes and rubs against their bodies, while mesh colliders go through StopAt, which
 * moves the node alone.
 */
using System.Numerics;
using Engine.Loop;
using Engine.Physics;

namespace AdvancedRope;

/// <summary>Keeps the points out of things, and pushes those that can move.</summary>
public sealed partial class VerletRopeGenerator
{
    const int MostColliders = 10;

    /// <summary>The share of a sliding body's velocity by which it drags a rope point along.</summary>
    const float DragShare = 0.001f;

    /// <summary>Squared sliding speed below which no friction is applied.</summary>
    const float LeastSlide = 0.001f;

    /// <summary>
    /// Reused by each query; entries beyond the returned count are left over from earlier ones.
    /// </summary>
    readonly Collider[] m_collisionBuffer = new Collider[MostColliders];

    [Authored] public bool EnableCollisions { get; set; } = true;

    /// <summary>What the rope can lie on.</summary>
    [Authored] public LayerMask CollisionLayer { get; set; }

    /// <summary>The rope can't pass through itself.</summary>
    [Authored] public bool EnableSelfCollision { get; set; }

    /// <summary>How hard the rope presses on bodies.</summary>
    [Authored] public float CollisionPushPower { get; set; } = 5;

    /// <summary>Friction as a share of the push.</summary>
    [Authored] public float ContactFriction { get; set; } = 0.5f;

    void ResolveCollisions()
    {
        for (int i = 0; i < m_nodes.Count; i++)
        {
            var node = m_nodes[i];
            if (node.IsPinned) continue;
            if (VerletPhysics.TerrainHeight != null) StayAbove(node, VerletPhysics.TerrainHeight(node.Position) + RopeRadius);
            int count = CollisionLayer == 0
                ? 0
                : Physics.OverlapSphere(node.Position, RopeRadius, m_collisionBuffer, CollisionLayer);
            foreach (var collider in m_collisionBuffer.AsSpan(0, count))
            {
                // Colliders of a body that the rope is tied to would push its own end away.
                if (m_ignoreColliders.Contains(collider)) continue;
                if (collider is MeshCollider) StopAt(node, collider);
                else PushApart(node, collider);
            }

            if (EnableSelfCollision) ResolveSelfCollision(i);
        }
    }

    /// <summary>Half of the speed is lost on the ground.</summary>
    static void StayAbove(RopeNode node, float floor)
    {
        if (node.Position.Y >= floor) return;
        node.Position.Y = floor;
        // Averaged after the lift: with a floor of 1, a fall from 1.2 to 0.8 becomes 1.1 to 1.
        // Sideways speed is halved as well.
        node.PrevPosition = (node.PrevPosition + node.Position) / 2;
    }

    void PushApart(RopeNode node, Collider collider)
    {
        var away = node.Position - collider.ClosestPoint(node.Position);
        float distance = away.Length();
        if (distance >= RopeRadius) return;
        if (distance > 1e-5f) away /= distance;
        else
        {
            // Too close to divide by the distance, so the last move gives the direction. A point
            // that hasn't moved gets zero, and then neither it nor the body is pushed.
            var way = node.Position - node.PrevPosition;
            away = way.LengthSquared() > 1e-12f ? Vector3.Normalize(way) : Vector3.Zero;
        }

        node.Position += away * (RopeRadius - distance);
        var body = collider.Body;
        if (body == null || body.IsKinematic) return;
        // Divided by the iterations because this runs in each pass. With radius 0.1, distance
        // 0.04, power 5 and 8 iterations the impulse is 0.06 * 5 / 8 = 0.0375.
        var push = away * ((RopeRadius - distance) * CollisionPushPower / ConstraintIterations);
        body.AddForceAt(-push, node.Position, ForceMode.Impulse);
        ApplyFriction(node, body, away, push.Length() * ContactFriction);
    }

    void ApplyFriction(RopeNode node, Rigidbody body, Vector3 normal, float force)
    {
        var slide = body.VelocityAt(node.Position) - (node.Position - node.PrevPosition) / Time.PhysicsStep;
        // Takes out the part along the normal, which leaves the sliding along the surface.
        slide -= Vector3.Dot(slide, normal) * normal;
        // Also keeps Normalize away from a zero vector.
        if (slide.LengthSquared() <= LeastSlide) return;
        var push = Vector3.Normalize(slide) * force;
        body.AddForceAt(-push, node.Position, ForceMode.Impulse);
        node.Position += push * (Time.PhysicsStep * DragShare);
    }

    /// <summary>Sweeps the point along its last move, for colliders that have no volume.</summary>
    void StopAt(RopeNode node, Collider collider)
    {
        var way = node.Position - node.PrevPosition;
        float length = way.Length();
        // So short a move gives no reliable direction to sweep in.
        if (length < 1e-4f) return;
        bool meets = Physics.SphereCast(
            node.PrevPosition, RopeRadius, way / length, out var hit, length + RopeRadius, CollisionLayer);
        // Another collider may be met first; this one then leaves the node alone. The factor keeps
        // a gap of a tenth of the radius.
        if (meets && hit.Collider == collider) node.Position = hit.Point + hit.Normal * (RopeRadius * 1.1f);
    }

    void ResolveSelfCollision(int index)
    {
        var node = m_nodes[index];
        for (int i = 0; i < m_nodes.Count; i++)
        {
            var other = m_nodes[i];
            var away = node.Position - other.Position;
            float distance = away.Length();
            // Neighbours are skipped because ApplyConstraints sets their distance. The lower limit
            // avoids a division by zero.
            if (Math.Abs(i - index) <= 1 || distance >= 2 * RopeRadius || distance < 1e-6f) continue;
            // Half of the overlap for each: radius 0.1 and distance 0.15 move both nodes by 0.025.
            away *= (2 * RopeRadius - distance) / distance / 2;
            if (!node.IsPinned) node.Position += away;
            if (!other.IsPinned) other.Position -= away;
        }
    }
}
