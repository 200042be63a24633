using System.Numerics;
using Engine.Loop;
using Engine.Maths;

namespace AdvancedRope;

/// <summary>Knows all ropes that can be found by rays, and the land that they lie on.</summary>
public static class VerletPhysics
{
    static readonly List<VerletRopeGenerator> s_ropeGenerators = [];

    static VerletPhysics() => FreshStart.Add(static () =>
    {
        s_ropeGenerators.Clear();
        TerrainHeight = null;
    });

    /// <summary>The height of the land below or above a point; none where there is no land.</summary>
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
