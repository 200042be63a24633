using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A sphere. With a non-uniform scale, the largest axis counts.</summary>
public sealed class SphereCollider : Collider
{
    [Authored] public Vector3 Center { get; set { if (Set(ref field, value)) Rebuild(); } }

    [Authored] public float Radius { get; set { if (Set(ref field, value)) Rebuild(); } } = 0.5f;

    private protected override Vector3 ShapeCenter => Center;

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        return [new SolidShape<SphereForm>(this, new SphereForm(Radius * MathF.Max(scale.X, MathF.Max(scale.Y, scale.Z))))];
    }
}
