using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>An upright cylinder.</summary>
public sealed class CylinderCollider : Collider
{
    Vector3 m_center;
    float m_radius = 0.5f;
    float m_height = 1;

    [Authored]
    public Vector3 Center { get => m_center; set => Set(ref m_center, value); }

    [Authored]
    public float Radius { get => m_radius; set => Set(ref m_radius, value); }

    [Authored]
    public float Height { get => m_height; set => Set(ref m_height, value); }

    private protected override Vector3 ShapeCenter => m_center;

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        var form = new CylinderForm(m_radius * MathF.Max(scale.X, scale.Z), m_height * scale.Y / 2);
        return [new SolidShape<CylinderForm>(this, form)];
    }
}
