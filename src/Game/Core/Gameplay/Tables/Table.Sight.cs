/*
 * Tells whether a ray runs through the space below the table's top, by narrowing a stretch of it,
 * from start to end, in the local space of the object that carries the top. PassesUnderTop keeps
 * what lies below the upper face, then tests that against the footprint: an ellipse with a mesh
 * collider, otherwise a rectangle clipped one axis at a time.
 */
using System.Numerics;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Whether a line of sight runs below the table's top.</summary>
public partial class Table
{
    const float Parallel = 1e-6f;

    /// <param name="margin">How much wider than the top the space below counts, in the world.</param>
    public bool PassesUnderTop(in Ray ray, float margin)
    {
        if (!TryGetTop(out var top, out var node)) return false;
        Vector3 from = node.ToLocal(ray.Origin), way = node.VectorToLocal(ray.Direction);
        float start = 0, end = float.PositiveInfinity;
        if (MathF.Abs(way.Y) < Parallel)
        {
            if (from.Y > top.Max.Y) return false;
        }
        else
        {
            // A falling ray is below from the crossing on, a rising one only until it. From height
            // 3 with way.Y -2 and the top at 1, start becomes 1. A ray that rises from above the
            // top gets a negative end and fails.
            float crossing = (top.Max.Y - from.Y) / way.Y;
            if (way.Y < 0) start = MathF.Max(crossing, 0);
            else end = crossing;
            if (end < start) return false;
        }

        // The margin is in world units: 0.5 at scale 2 adds 0.25 locally. The floor prevents a
        // division by zero.
        var scale = Vector3.Max(Vector3.Abs(node.LossyScale), new Vector3(1e-4f));
        var half = new Vector2(top.Extents.X + margin / scale.X, top.Extents.Z + margin / scale.Z);
        var flatFrom = new Vector2(from.X - top.Center.X, from.Z - top.Center.Z);
        var flatWay = new Vector2(way.X, way.Z);
        return m_meshCollider != null
            ? MeetsEllipse(flatFrom, flatWay, half, start, end)
            : ClipSlab(flatFrom.X, flatWay.X, half.X, ref start, ref end)
                && ClipSlab(flatFrom.Y, flatWay.Y, half.Y, ref start, ref end);
    }

    /// <summary>The bounds of the top, in the local space of the returned object.</summary>
    bool TryGetTop(out Bounds top, out SceneObject node)
    {
        (top, node) = (default, Owner);
        if (m_collider != null && m_meshCollider == null)
        {
            (top, node) = (Bounds.Around(m_collider.Center, m_collider.Size), m_collider.Owner);
            return true;
        }

        if (m_filter == null || m_filter.Mesh == null) return false;
        (top, node) = (m_filter.Mesh.Bounds, m_filter.Owner);
        return true;
    }

    static bool ClipSlab(float from, float way, float half, ref float start, ref float end)
    {
        if (MathF.Abs(way) < Parallel) return MathF.Abs(from) <= half;
        // From -3 with way 1 and half 1, the ray enters at 2 and leaves at 4; a negative way swaps
        // a and b.
        float a = (-half - from) / way, b = (half - from) / way;
        start = MathF.Max(start, MathF.Min(a, b));
        end = MathF.Min(end, MathF.Max(a, b));
        return end >= start;
    }

    static bool MeetsEllipse(Vector2 from, Vector2 way, Vector2 half, float start, float end)
    {
        if (half.X <= 0 || half.Y <= 0) return false;
        (from, way) = (from / half, way / half);
        // Scaled by half, the ellipse is a unit circle, and the ray meets its edge where a*t*t +
        // 2*b*t + c = 0.
        float a = way.LengthSquared(), b = Vector2.Dot(from, way), c = from.LengthSquared() - 1;
        if (a < 1e-9f) return c <= 0;
        float discriminant = b * b - a * c;
        if (discriminant < 0) return false;
        float root = MathF.Sqrt(discriminant);
        return MathF.Min(end, (root - b) / a) >= MathF.Max(start, (-b - root) / a);
    }
}
