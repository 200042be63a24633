using System.Numerics;
using Engine.Maths;

namespace AdvancedRope;

/// <summary>Finds where a ray touches the rope.</summary>
public sealed partial class VerletRopeGenerator
{
    public bool Raycast(in Ray ray, out RopeHitInfo hitInfo, float maxDistance = float.PositiveInfinity)
    {
        hitInfo = default;
        for (int i = 0; i + 1 < m_nodes.Count; i++)
        {
            float gap = SquaredGap(ray, m_nodes[i].Position, m_nodes[i + 1].Position, out float ratio, out float distance);
            if (gap > RopeRadius * RopeRadius || distance <= 0 || distance >= maxDistance) continue;
            maxDistance = distance;
            int nearest = ratio < 0.5f ? i : i + 1;
            hitInfo = new RopeHitInfo(true, this, ray.At(distance), nearest, m_nodes[nearest].Position, distance, ratio);
        }

        return hitInfo.DidHit;
    }

    /// <summary>The squared distance between a ray and a line segment at their closest points.</summary>
    /// <param name="ratio">Where that is on the line, from 0 to 1.</param>
    /// <param name="distance">Where that is on the ray.</param>
    static float SquaredGap(in Ray ray, Vector3 from, Vector3 to, out float ratio, out float distance)
    {
        Vector3 line = to - from, offset = ray.Origin - from;
        float length = line.LengthSquared(), along = Vector3.Dot(line, ray.Direction);
        float p = Vector3.Dot(offset, line), q = Vector3.Dot(offset, ray.Direction), spread = length - along * along;
        if (spread >= 1e-6f) ratio = (p - q * along) / spread;
        else if (length < along) ratio = q / along;
        else ratio = length > 0 ? p / length : 0;
        ratio = Math.Clamp(ratio, 0, 1);
        var point = from + line * ratio;
        distance = MathF.Max(Vector3.Dot(point - ray.Origin, ray.Direction), 0);
        return Vector3.DistanceSquared(point, ray.At(distance));
    }
}
