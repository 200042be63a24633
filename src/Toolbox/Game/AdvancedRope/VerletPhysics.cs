using System.Numerics;
using Engine.Maths;

namespace AdvancedRope;

/// <summary>Registry of the ropes that raycasts can hit, and the terrain that they lie on.</summary>
public static class VerletPhysics
{
    static readonly List<VerletRopeGenerator> s_ropeGenerators = [];

    /// <summary>The terrain's height at a point; null without terrain.</summary>
    public static Func<Vector3, float>? TerrainHeight { get; set; }

    public static IReadOnlyList<VerletRopeGenerator> RopeGenerators => s_ropeGenerators;

    public static void RegisterRopeGenerator(VerletRopeGenerator generator)
    {
        if (!s_ropeGenerators.Contains(generator)) s_ropeGenerators.Add(generator);
    }

    public static void UnregisterRopeGenerator(VerletRopeGenerator generator) => s_ropeGenerators.Remove(generator);

    /// <summary>The nearest hit of all ropes.</summary>
    public static bool Raycast(in Ray ray, out RopeHitInfo hitInfo, float maxDistance = float.PositiveInfinity)
    {
        hitInfo = default;
        foreach (var rope in s_ropeGenerators)
        {
            if (rope.Raycast(ray, out var hit, maxDistance) && (!hitInfo.DidHit || hit.Distance < hitInfo.Distance))
                hitInfo = hit;
        }

        return hitInfo.DidHit;
    }
}
