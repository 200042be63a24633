using System.Numerics;
using Engine.Maths;

namespace Engine.Drawing;

/// <summary>The view volume of a camera or a light.</summary>
readonly struct Frustum
{
    readonly Vector4 m_left, m_right, m_bottom, m_top, m_near, m_far;

    public Frustum(in Matrix4x4 m)
    {
        var x = new Vector4(m.M11, m.M21, m.M31, m.M41);
        var y = new Vector4(m.M12, m.M22, m.M32, m.M42);
        var z = new Vector4(m.M13, m.M23, m.M33, m.M43);
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        (m_left, m_right, m_bottom, m_top, m_near, m_far) = (w + x, w - x, w + y, w - y, w + z, w - z);
    }

    /// <summary>False only if no part of the box can be seen.</summary>
    public bool MaySee(in Bounds box)
    {
        var (center, extents) = (new Vector4(box.Center, 1), new Vector4(box.Extents, 0));
        return Reaches(m_left) && Reaches(m_right) && Reaches(m_bottom) && Reaches(m_top) && Reaches(m_near) && Reaches(m_far);

        bool Reaches(Vector4 plane) => Vector4.Dot(plane, center) + Vector4.Dot(Vector4.Abs(plane), extents) >= 0;
    }
}
