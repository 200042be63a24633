using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>The convex hull of a cloud of points.</summary>
public sealed class ConvexCollider : Collider
{
    Vector3[] m_points = [];
    Vector3 m_middle;

    /// <summary>At least four that don't lie in one plane. Set a new array to change them.</summary>
    [Authored]
    public Vector3[] Points
    {
        get => m_points;
        set
        {
            m_points = value;
            var box = Bounds.Empty;
            foreach (var point in value) box = box.Union(point);
            m_middle = value.Length > 0 ? box.Center : default;
            Rebuild();
        }
    }

    private protected override Vector3 ShapeCenter => m_middle;

    /// <summary>A box with its twelve edges cut off at 45 degrees.</summary>
    public static Vector3[] BeveledBox(Vector3 size, float bevel)
    {
        var half = size / 2;
        bevel = Math.Clamp(bevel, 0, MathF.Min(half.X, MathF.Min(half.Y, half.Z)));
        var points = new Vector3[24];
        for (int i = 0; i < 8; i++)
        {
            var corner = new Vector3((i & 1) == 0 ? 1 : -1, (i & 2) == 0 ? 1 : -1, (i & 4) == 0 ? 1 : -1);
            points[i * 3] = corner * (half - new Vector3(0, bevel, bevel));
            points[i * 3 + 1] = corner * (half - new Vector3(bevel, 0, bevel));
            points[i * 3 + 2] = corner * (half - new Vector3(bevel, bevel, 0));
        }

        return points;
    }

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        if (m_points.Length < 4) return [];
        var points = new Vector3[m_points.Length];
        var halfExtents = Vector3.Zero;
        for (int i = 0; i < points.Length; i++)
        {
            points[i] = (m_points[i] - m_middle) * scale;
            halfExtents = Vector3.Max(halfExtents, Vector3.Abs(points[i]));
        }

        return [new SolidShape<HullForm>(this, new HullForm(points, halfExtents))];
    }
}
