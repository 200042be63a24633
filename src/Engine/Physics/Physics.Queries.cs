using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

public static partial class Physics
{
    /// <summary>The first collider on the way. Colliders around the start don't count.</summary>
    public static bool Raycast(Vector3 origin, Vector3 direction, out RayHit hit, float maxDistance = float.PositiveInfinity,
        int layers = Layers.All, bool hitTriggers = false) => throw new NotImplementedException();

    public static bool Raycast(Vector3 origin, Vector3 direction, float maxDistance = float.PositiveInfinity,
        int layers = Layers.All, bool hitTriggers = false) =>
        Raycast(origin, direction, out _, maxDistance, layers, hitTriggers);

    /// <summary>The first collider that a moving sphere meets. Colliders that it touches at the start don't count.</summary>
    public static bool SphereCast(Vector3 origin, float radius, Vector3 direction, out RayHit hit,
        float maxDistance = float.PositiveInfinity, int layers = Layers.All, bool hitTriggers = false) => throw new NotImplementedException();

    /// <summary>Fills the buffer with colliders that reach into a sphere and returns their number; what doesn't fit is left out.</summary>
    public static int OverlapSphere(Vector3 center, float radius, Span<Collider> into, int layers = Layers.All,
        bool hitTriggers = false) => throw new NotImplementedException();

    /// <summary>As <see cref="OverlapSphere"/>, for a turned box.</summary>
    public static int OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation, Span<Collider> into,
        int layers = Layers.All, bool hitTriggers = false) => throw new NotImplementedException();

    /// <summary>As <see cref="OverlapSphere"/>, for all that lies within a radius of a line.</summary>
    public static int OverlapCapsule(Vector3 from, Vector3 to, float radius, Span<Collider> into, int layers = Layers.All,
        bool hitTriggers = false) => throw new NotImplementedException();

    /// <summary>Whether two colliders overlap, how deep, and the direction that takes the first one out the shortest way.</summary>
    public static bool Penetration(Collider a, Collider b, out Vector3 direction, out float depth) => throw new NotImplementedException();
}
