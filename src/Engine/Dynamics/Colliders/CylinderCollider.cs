using System.Numerics;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>An upright cylinder.</summary>
public sealed class CylinderCollider : Collider
{
    [Authored] public Vector3 Center { get; set { if (Set(ref field, value)) Rebuild(); } }

    [Authored] public float Radius { get; set { if (Set(ref field, value)) Rebuild(); } } = 0.5f;

    [Authored] public float Height { get; set { if (Set(ref field, value)) Rebuild(); } } = 1;

    private protected override Vector3 ShapeCenter => Center;

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        var form = new CylinderForm(Radius * MathF.Max(scale.X, scale.Z), Height * scale.Y / 2);
        return [new SolidShape<CylinderForm>(this, form)];
    }
}
