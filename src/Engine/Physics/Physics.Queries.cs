using System.Numerics;
using Engine.Maths;
using Engine.Objects;
using Jitter2.Collision;
using Jitter2.LinearMath;

namespace Engine.Physics;

public static partial class Physics
{
    /// <summary>The first collider on the way. Colliders around the start don't count.</summary>
    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance = float.PositiveInfinity,
        int layers = Layers.All, bool hitTriggers = false) =>
        SceneQuery.Ray(origin, direction, maxDistance, layers, hitTriggers, out hit);

    public static bool Raycast(Vector3 origin, Vector3 direction, float maxDistance = float.PositiveInfinity,
        int layers = Layers.All, bool hitTriggers = false) =>
        SceneQuery.Ray(origin, direction, maxDistance, layers, hitTriggers, out _);

    public static bool Raycast(in Ray ray, out RayHit hit, float maxDistance = float.PositiveInfinity, int layers = Layers.All,
        bool hitTriggers = false) => SceneQuery.Ray(ray.Origin, ray.Direction, maxDistance, layers, hitTriggers, out hit);

    /// <summary>The first collider that a moving sphere meets. Colliders that it touches at the start don't count.</summary>
    public static bool SphereCast(Vector3 origin, float radius, Vector3 direction, out RayHit hit,
        float maxDistance = float.PositiveInfinity, int layers = Layers.All, bool hitTriggers = false) =>
        SceneQuery.Sphere(origin, radius, direction, maxDistance, layers, hitTriggers, out hit);

    /// <summary>Fills a buffer with colliders reaching into a sphere and tells how many; what doesn't fit is left out.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> into, int layers = Layers.All,
        bool hitTriggers = false) =>
        SceneQuery.Overlap(
            SupportPrimitives.CreateSphere(AtLeastTiny(radius)), Quaternion.Identity, center, into, layers, hitTriggers);

    /// <summary>As <see cref="OverlapSphere"/>, for a turned box.</summary>
    public static int OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation, Span<Collider> into,
        int layers = Layers.All, bool hitTriggers = false)
    {
        var box = new JVector(AtLeastTiny(halfExtents.X), AtLeastTiny(halfExtents.Y), AtLeastTiny(halfExtents.Z));
        return SceneQuery.Overlap(SupportPrimitives.CreateBox(box), rotation, center, into, layers, hitTriggers);
    }

    /// <summary>As <see cref="OverlapSphere"/>, for all that lies within a radius of a line.</summary>
    public static int OverlapCapsule(Vector3 from, Vector3 to, float radius, Span<Collider> into, int layers = Layers.All,
        bool hitTriggers = false)
    {
        var along = to - from;
        float length = along.Length();
        if (length < 1e-5f) return OverlapSphere(from, radius, into, layers, hitTriggers);
        JQuaternion turn = JQuaternion.CreateFromToRotation(JVector.UnitY, along / length);
        var capsule = SupportPrimitives.CreateCapsule(AtLeastTiny(radius), length / 2);
        return SceneQuery.Overlap(capsule, turn, (from + to) / 2, into, layers, hitTriggers);
    }

    /// <summary>Whether two colliders overlap, how deep, and the direction that takes the first out the shortest way.</summary>
    public static bool Penetration(Collider a, Collider b, out Vector3 direction, out float depth)
    {
        PhysicsWorld.ApplyChanges();
        (direction, depth) = (default, 0);
        if (a.Home == null || b.Home == null) return false;
        using var skinOff = ColliderShape.TrueSurfaces();
        ref var bodyA = ref a.Home.Solver.Data;
        ref var bodyB = ref b.Home.Solver.Data;
        foreach (var shapeA in a.Shapes)
        {
            foreach (var shapeB in b.Shapes)
            {
                if (!NarrowPhase.MprEpa(shapeA, shapeB, bodyA.Orientation, bodyB.Orientation, bodyA.Position, bodyB.Position,
                    out JVector _, out _, out var normal, out float overlap) || overlap <= depth) continue;
                (direction, depth) = (-normal, overlap);
            }
        }

        return depth > 0;
    }

    static float AtLeastTiny(float size) => MathF.Max(size, 1e-4f);
}
