using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

public sealed class BoxCollider : Collider
{
    Vector3 m_center;
    Vector3 m_size = Vector3.One;

    [Authored]
    public Vector3 Center { get => m_center; set => Set(ref m_center, value); }

    [Authored]
    public Vector3 Size { get => m_size; set => Set(ref m_size, value); }

    private protected override Vector3 ShapeCenter => m_center;

    private protected override ColliderShape[] CreateShapes(Vector3 scale) =>
        [new SolidShape<BoxForm>(this, new BoxForm(Vector3.Abs(m_size * scale) * 0.5f))];
}
