using System.Numerics;
using Engine.Drawing;

namespace Core.Gameplay;

/// <summary>What holds the platform up: it reaches the ground however high the platform is.</summary>
public partial class Platform
{
    const float DefaultPoleLength = 1.5f;

    /// <summary>Lies at the foot of the pole. The first mesh on or below it is the pole.</summary>
    [Authored] SceneObject? m_polePivot;

    float m_poleLength = DefaultPoleLength;
    float m_poleRise;
    SceneObject? m_poleRoot;
    Quaternion m_poleBaseRotation;
    Vector3 m_poleShift;
    bool m_poleRootIsKnown;

    /// <summary>The root of the pole; null if the platform has none.</summary>
    public SceneObject? PoleRoot
    {
        get
        {
            if (!m_poleRootIsKnown) ResolvePoleRoot();
            return m_poleRoot;
        }
    }

    public void SetPoleVisible(bool visible)
    {
        if (PoleRoot != null) PoleRoot.SetActive(visible);
    }

    /// <summary>Lengthens the pole down to a height in the world. It never gets shorter.</summary>
    public void EnsurePoleReaches(float footWorldY)
    {
        var pole = FindPole();
        if (m_polePivot == null || pole == null || pole.Mesh == null) return;
        var node = pole.Owner;
        if (node.Parent != m_polePivot || MathF.Abs(node.LocalRotation.W) < 0.9999999f) return;
        SetPoleScale(1);
        var bounds = pole.Mesh.Bounds;
        var lowest = node.ToWorld(bounds.Center with { Y = bounds.Min.Y });
        float bottom = HeightBesidePivot(lowest);
        float top = HeightBesidePivot(node.ToWorld(bounds.Center with { Y = bounds.Max.Y }));
        float foot = HeightBesidePivot(lowest with { Y = footWorldY });
        if (bottom > foot + 0.001f && top - bottom > 0.001f)
        {
            float ratio = (top - foot) / (top - bottom);
            float scale = node.LocalScale.Y;
            node.LocalScale = node.LocalScale with { Y = ratio * scale };
            node.LocalPosition += new Vector3(0, bottom - foot + (1 - ratio) * bounds.Max.Y * scale, 0);
            m_polePivot.LocalPosition -= new Vector3(0, bottom - foot, 0);
            m_poleLength = MeasurePoleLength();
        }

        ApplyPoleScale(m_poleRise);
    }

    void ResolvePoleRoot()
    {
        m_poleRootIsKnown = true;
        if (m_polePivot == null) return;
        var stop = m_rb != null ? m_rb.Owner.Parent : Owner;
        m_poleRoot = m_polePivot;
        while (m_poleRoot.Parent != null && m_poleRoot.Parent != stop && m_poleRoot.Parent != Owner)
            m_poleRoot = m_poleRoot.Parent;
        m_poleBaseRotation = m_poleRoot.LocalRotation;
    }

    MeshRenderer? FindPole() => m_polePivot != null ? m_polePivot.GetBelow<MeshRenderer>(includeInactive: true) : null;

    float MeasurePoleLength()
    {
        var pole = FindPole();
        if (m_polePivot == null || pole == null || pole.Mesh == null) return DefaultPoleLength;
        SetPoleScale(1);
        var bounds = pole.Mesh.Bounds;
        float length = HeightBesidePivot(pole.Owner.ToWorld(bounds.Center with { Y = bounds.Max.Y }))
            - m_polePivot.LocalPosition.Y;
        return length > 0.001f ? length : DefaultPoleLength;
    }

    /// <summary>The height of a world point in the space of the pivot's parent.</summary>
    float HeightBesidePivot(Vector3 worldPoint) =>
        m_polePivot!.Parent != null ? m_polePivot.Parent.ToLocal(worldPoint).Y : worldPoint.Y;

    void ApplyPoleScale(float rise)
    {
        m_poleRise = rise;
        if (m_polePivot != null) SetPoleScale(MathF.Max(0, (m_poleLength + rise) / m_poleLength));
    }

    void SetPoleScale(float scale) => m_polePivot!.LocalScale = m_polePivot.LocalScale with { Y = scale };

    /// <summary>The pole's foot stays on the ground while the platform goes sideways, or turns like a carousel.</summary>
    void TakePoleAlong(Vector3 way)
    {
        if (PoleRoot == null || m_poleRoot!.IsBelow(DrivenTransform)) return;
        var shift = Vector3.Transform(way with { Y = 0 }, m_baseLocalRotation);
        m_poleRoot.LocalPosition += shift - m_poleShift;
        m_poleShift = shift;
        bool isCarousel = m_rotate && m_rotateAxis is { X: 0, Z: 0 };
        if (isCarousel) m_poleRoot.LocalRotation = m_spin * Quaternion.Conjugate(m_baseLocalRotation) * m_poleBaseRotation;
    }
}
