using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A sphere. With a non-uniform scale, the largest axis counts.</summary>
public sealed class SphereCollider : Collider
{
    Vector3 m_center;
    float m_radius = 0.5f;

    [Authored]
    public Vector3 Center { get => m_center; set => Set(ref m_center, value); }

    [Authored]
    public float Radius { get => m_radius; set => Set(ref m_radius, value); }

    private protected override Vector3 ShapeCenter => m_center;

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        return [new SolidShape<SphereForm>(this, new SphereForm(m_radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z))))];
    }
}
