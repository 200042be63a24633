/*
 * Corrects node positions after they have moved. A node's velocity is implied by Position minus
 * PrevPosition, so shifting Position alone alters its speed too. Resolve takes the unpinned nodes
 * in order: first terrain, then overlapping colliders that aren't ignored, then other nodes. Mesh
 * colliders are handled by a sweep, others by pushing node and body apart.
 */
using System.Numerics;
using Engine.Dynamics;
using Engine.Loop;

namespace AdvancedRope;

/// <summary>Keeps the points of a rope out of things, and pushes those that can move.</summary>
sealed class RopeCollisions(VerletRopeGenerator rope, List<RopeNode> nodes)
{
    const int MostColliders = 10;

    /// <summary>The share of a sliding body's velocity by which it drags a rope point along.</summary>
    const float DragShare = 0.001f;

    /// <summary>Squared sliding speed below which no friction is applied.</summary>
    const float LeastSlide = 0.001f;

    /// <summary>
    /// Reused for each node; its length caps the colliders handled per node.
    /// </summary>
    readonly Collider[] m_collisionBuffer = new Collider[MostColliders];
    readonly List<Collider> m_ignored = [];

    /// <summary>Disables collisions between the rope and a body that it is tied to.</summary>
    public void Ignore(Rigidbody? body)
    {
        if (body != null) body.Owner.GetAllBelow(m_ignored);
    }

    public void StopIgnoring(Rigidbody? body)
    {
        if (body == null) return;
        foreach (var collider in body.Owner.GetAllBelow<Collider>()) m_ignored.Remove(collider);
    }

    public void StopIgnoringAll() => m_ignored.Clear();

    public void Resolve()
    {
        for (int i = 0; i < nodes.Count; i++)
        {
            var node = nodes[i];
            if (node.IsPinned) continue;
            if (VerletPhysics.TerrainHeight != null)
                StayAbove(node, VerletPhysics.TerrainHeight(node.Position) + rope.RopeRadius);
            // Layer 0 skips the query, while terrain and self-collision still apply.
            int count = rope.CollisionLayer == 0
                ? 0
                : Physics.OverlapSphere(node.Position, rope.RopeRadius, m_collisionBuffer, rope.CollisionLayer);
            foreach (var collider in m_collisionBuffer.AsSpan(0, count))
            {
                if (m_ignored.Contains(collider)) continue;
                if (collider is MeshCollider) StopAt(node, collider);
                else PushApart(node, collider);
            }

            if (rope.EnableSelfCollision) ResolveSelfCollision(i);
        }
    }

    /// <summary>Half of the speed is lost on the ground.</summary>
    static void StayAbove(RopeNode node, float floor)
    {
        if (node.Position.Y >= floor) return;
        node.Position.Y = floor;
        // Halving the gap between the positions halves the implied velocity: over floor 0, a
        // previous height of 0.2 becomes 0.1.
        node.PrevPosition = (node.PrevPosition + node.Position) / 2;
    }

    void PushApart(RopeNode node, Collider collider)
    {
        var away = node.Position - collider.ClosestPoint(node.Position);
        float distance = away.Length();
        if (distance >= rope.RopeRadius) return;
        if (distance > 1e-5f) away /= distance;
        else
        {
            // The distance is too small to give a direction. If the node has hardly moved either,
            // the zero vector means no push at all.
            var way = node.Position - node.PrevPosition;
            away = way.LengthSquared() > 1e-12f ? Vector3.Normalize(way) : Vector3.Zero;
        }

        node.Position += away * (rope.RopeRadius - distance);
        var body = collider.Body;
        if (body == null || body.IsKinematic) return;
        // Grows with depth: 0.06 deep, with power 2 and 4 iterations, gives an impulse of 0.03.
        var push = away * ((rope.RopeRadius - distance) * rope.CollisionPushPower / rope.ConstraintIterations);
        body.AddForceAt(-push, node.Position, ForceMode.Impulse);
        ApplyFriction(node, body, away, push.Length() * rope.ContactFriction);
    }

    void ApplyFriction(RopeNode node, Rigidbody body, Vector3 normal, float force)
    {
        var slide = body.VelocityAt(node.Position) - (node.Position - node.PrevPosition) / Time.PhysicsStep;
        // Removes the part along the normal, leaving only the sliding along the surface.
        slide -= Vector3.Dot(slide, normal) * normal;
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
        // Too short a move gives no reliable direction to sweep in.
        if (length < 1e-4f) return;
        bool meets = Physics.SphereCast(
            node.PrevPosition, rope.RopeRadius, way / length, out var hit, length + rope.RopeRadius, rope.CollisionLayer);
        // The sweep may meet another collider first, which doesn't count here. The extra tenth of
        // a radius leaves the node just clear of the surface.
        if (meets && hit.Collider == collider) node.Position = hit.Point + hit.Normal * (rope.RopeRadius * 1.1f);
    }

    void ResolveSelfCollision(int index)
    {
        var node = nodes[index];
        for (int i = 0; i < nodes.Count; i++)
        {
            var other = nodes[i];
            var away = node.Position - other.Position;
            float distance = away.Length();
            // Skips the node itself, its direct neighbours, and nodes that coincide and so have no
            // direction between them.
            if (Math.Abs(i - index) <= 1 || distance >= 2 * rope.RopeRadius || distance < 1e-6f) continue;
            // Each node takes half of the overlap: with radius 0.1 and distance 0.12, both move
            // 0.04. Beside a pinned node, the free one still moves only its half.
            away *= (2 * rope.RopeRadius - distance) / distance / 2;
            if (!node.IsPinned) node.Position += away;
            if (!other.IsPinned) other.Position -= away;
        }
    }
}
