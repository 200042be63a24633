using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// Continuous collision detection. A body that would tunnel through something is moved to its first point of contact just before
/// the step; an ordinary contact follows, with its full bounce and impulse.
/// </summary>
static class Sweeps
{
    /// <summary>The sweep begins this much earlier, so that a touch right at the start isn't taken for an overlap.</summary>
    const float RunUp = 0.01f;

    /// <summary>How deep the body is put into what it hits, for the solver to see the contact.</summary>
    const float Depth = 0.002f;

    static readonly DynamicTree.SweepCastFilterPre s_mayHit = MayHit;
    static readonly DynamicTree.SweepCastFilterPost s_counts = Counts;
    static ColliderShape s_shape = null!;
    static JVector s_way;

    public static void Run(PhysicsBody body, float seconds)
    {
        ref var data = ref body.Solver.Data;
        var way = data.Velocity * seconds;
        float length = way.Length();
        if (length < 1e-6f) return;
        var start = data.Position - way * (RunUp / length);
        s_way = way * (1 + RunUp / length);
        float share = 1;
        var normal = JVector.Zero;
        foreach (var collider in body.Colliders)
        {
            if (collider.IsTrigger) continue;
            foreach (var shape in collider.Shapes)
            {
                if (length > shape.Thickness / 4) Sweep(shape, data.Orientation, start, ref share, ref normal);
            }
        }

        if (normal != JVector.Zero) body.Solver.Position = start + s_way * share + normal * Depth;
    }

    static void Sweep(ColliderShape shape, in JQuaternion orientation, in JVector start, ref float share, ref JVector normal)
    {
        s_shape = shape;
        if (!PhysicsWorld.Solver.DynamicTree.SweepCast(shape, orientation, start, s_way, share, s_mayHit, s_counts,
            out _, out JVector _, out _, out var hitNormal, out float hitShare)) return;
        (share, normal) = (hitShare, hitNormal);
    }

    static bool MayHit(IDynamicTreeProxy proxy)
    {
        var other = (ColliderShape)proxy;
        if (other.RigidBody == s_shape.RigidBody || other.Collider.IsTrigger) return false;
        return ContactFilter.Touch(s_shape.Collider, other.Collider);
    }

    /// <summary>Neither what the body touches already, nor a floor that it rolls along.</summary>
    static bool Counts(DynamicTree.SweepCastResult hit) =>
        hit.Lambda > 0 && JVector.Dot(hit.Normal, s_way) > s_shape.Thickness / 4;
}
