using System.Numerics;
using System.Runtime.InteropServices;
using Jitter2.Collision.Shapes;
using Jitter2.LinearMath;

namespace Engine.Dynamics;

/// <summary>The convex hull of a point cloud, centred on its bounding box.</summary>
readonly struct HullForm : IForm
{
    readonly VertexSupportMap m_points;
    readonly float m_volume;
    readonly JVector m_center;
    readonly JSymmetricMatrix m_inertia;

    public HullForm(ReadOnlySpan<Vector3> points, Vector3 halfExtents)
    {
        HalfExtents = halfExtents;
        m_points = new VertexSupportMap(MemoryMarshal.Cast<Vector3, JVector>(points));
        ShapeHelper.CalculateMassInertia(m_points, out var inertia, out m_center, out m_volume);
        m_inertia = inertia
            - (JSymmetricMatrix.Identity * m_center.LengthSquared() - JSymmetricMatrix.Outer(m_center)) * m_volume;
    }

    public JVector HalfExtents { get; }

    public void Support(in JVector direction, float skin, out JVector result)
    {
        m_points.SupportMap(direction, out result);
        BoxForm.AddSkin(direction, skin, ref result);
    }

    public void Measure(out float volume, out JVector center, out JSymmetricMatrix inertia) =>
        (volume, center, inertia) = (m_volume, m_center, m_inertia);
}
