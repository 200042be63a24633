using System.Numerics;
using Engine.Objects;
using Jitter2.Collision;
using Jitter2.Collision.Shapes;
using Jitter2.DataStructures;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>
/// A query of the solver's broad phase. Only one runs at a time, so its parameters are kept here, not in closures.
/// </summary>
static class SceneQuery
{
    static readonly DynamicTree.RayCastFilterPre s_rayMayHit = IsWanted;
    static readonly DynamicTree.RayCastFilterPost s_rayCounts =
        static hit => hit.Lambda > 0 && IsOn(hit.Entity!, s_origin + hit.Lambda * s_direction);
    static readonly DynamicTree.SweepCastFilterPre s_sweepMayHit = IsWanted;
    static readonly DynamicTree.SweepCastFilterPost s_sweepCounts = static hit => hit.Lambda > 0 && IsOn(hit.Entity!, hit.PointB);
    static readonly List<ColliderShape> s_found = [];
    static JVector s_origin, s_direction;
    static int s_layers;
    static bool s_hitTriggers;

    public static bool Ray(Vector3 origin, Vector3 direction, float maxDistance, int layers, bool hitTriggers, out RayHit hit)
    {
        hit = default;
        if (!Begin(ref direction, ref maxDistance, layers, hitTriggers)) return false;
        (s_origin, s_direction) = (origin, direction);
        using var skinOff = ColliderShape.TrueSurfaces();
        if (!PhysicsWorld.Solver.DynamicTree.RayCast(origin, direction, maxDistance, s_rayMayHit, s_rayCounts,
            out var proxy, out var normal, out float distance)) return false;
        hit = new RayHit(((ColliderShape)proxy!).Collider, origin + direction * distance, normal, distance);
        return true;
    }

    public static bool Sphere(Vector3 origin, float radius, Vector3 direction, float maxDistance, int layers, bool hitTriggers,
        out RayHit hit)
    {
        hit = default;
        if (!Begin(ref direction, ref maxDistance, layers, hitTriggers)) return false;
        using var skinOff = ColliderShape.TrueSurfaces();
        JVector way = direction * MathF.Min(maxDistance, 1e4f);
        if (!PhysicsWorld.Solver.DynamicTree.SweepCastSphere(
            MathF.Max(radius, 1e-4f), origin, way, 1, s_sweepMayHit, s_sweepCounts,
            out var proxy, out JVector _, out var point, out var normal, out float share)) return false;
        hit = new RayHit(((ColliderShape)proxy!).Collider, point, -normal, way.Length() * share);
        return true;
    }

    /// <summary>Each collider once, as many as fit.</summary>
    public static int Overlap<T>(
        in T form, Quaternion rotation, Vector3 position, Span<Collider> into, int layers, bool hitTriggers)
        where T : ISupportMappable
    {
        var (direction, distance) = (Vector3.UnitX, 1f);
        if (!Begin(ref direction, ref distance, layers, hitTriggers)) return 0;
        using var skinOff = ColliderShape.TrueSurfaces();
        JQuaternion orientation = rotation;
        JVector center = position;
        ShapeHelper.CalculateBoundingBox(form, orientation, center, out var box);
        s_found.Clear();
        var sink = new Found();
        PhysicsWorld.Solver.DynamicTree.Query(ref sink, box);
        int count = 0;
        foreach (var shape in s_found)
        {
            if (count == into.Length) break;
            if (into[..count].Contains(shape.Collider)) continue;
            ref var body = ref shape.RigidBody.Data;
            if (!NarrowPhase.Overlap(shape, form, body.Orientation, orientation, body.Position, center)) continue;
            into[count++] = shape.Collider;
        }

        return count;
    }

    static bool Begin(ref Vector3 direction, ref float maxDistance, int layers, bool hitTriggers)
    {
        PhysicsWorld.ApplyChanges();
        Counters.Count(Counters.Work.Query);
        (s_layers, s_hitTriggers) = (layers, hitTriggers || Physics.QueriesHitTriggers);
        float length = direction.Length();
        if (!PhysicsWorld.Exists || !(length > 1e-12f) || !(maxDistance > 0)) return false;
        direction /= length;
        return true;
    }

    /// <summary>Verifies a hit: for a grazing ray the solver sometimes reports a point far behind the hull.</summary>
    static bool IsOn(IDynamicTreeProxy proxy, in JVector point)
    {
        const float Margin = 0.1f;
        var box = proxy.WorldBoundingBox;
        var (low, high) = (point - box.Min, box.Max - point);
        return MathF.Min(MathF.Min(low.X, MathF.Min(low.Y, low.Z)), MathF.Min(high.X, MathF.Min(high.Y, high.Z))) > -Margin;
    }

    static bool IsWanted(IDynamicTreeProxy proxy)
    {
        var collider = ((ColliderShape)proxy).Collider;
        return Layers.Contains(s_layers, collider.Owner.Layer) && (s_hitTriggers || !collider.IsTrigger);
    }

    readonly struct Found : ISink<IDynamicTreeProxy>
    {
        public void Add(in IDynamicTreeProxy proxy)
        {
            if (IsWanted(proxy)) s_found.Add((ColliderShape)proxy);
        }
    }
}
