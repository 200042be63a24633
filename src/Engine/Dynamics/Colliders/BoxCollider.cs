using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

public sealed class BoxCollider : Collider
{
    [Authored] public Vector3 Center { get; set { if (Set(ref field, value)) Rebuild(); } }

    [Authored] public Vector3 Size { get; set { if (Set(ref field, value)) Rebuild(); } } = Vector3.One;

    private protected override Vector3 ShapeCenter => Center;

    private protected override ColliderShape[] CreateShapes(Vector3 scale) =>
        [new SolidShape<BoxForm>(this, new BoxForm(Vector3.Abs(Size * scale) * 0.5f))];
}
