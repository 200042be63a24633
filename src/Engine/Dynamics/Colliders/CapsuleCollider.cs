using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A capsule; the height includes its round ends.</summary>
public sealed class CapsuleCollider : Collider
{
    [Authored] public Vector3 Center { get; set { if (Set(ref field, value)) Rebuild(); } }

    [Authored] public float Radius { get; set { if (Set(ref field, value)) Rebuild(); } } = 0.5f;

    [Authored] public float Height { get; set { if (Set(ref field, value)) Rebuild(); } } = 2;

    [Authored] public Axis Direction { get; set { if (Set(ref field, value)) Rebuild(); } } = Axis.Y;

    private protected override Vector3 ShapeCenter => Center;

    private protected override Quaternion ShapeTurn => Direction switch
    {
        Axis.X => Angles.FromEuler(0, 0, 90),
        Axis.Z => Angles.FromEuler(90, 0, 0),
        _ => Quaternion.Identity,
    };

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        var (along, across) = Direction switch
        {
            Axis.X => (scale.X, MathF.Max(scale.Y, scale.Z)),
            Axis.Z => (scale.Z, MathF.Max(scale.X, scale.Y)),
            _ => (scale.Y, MathF.Max(scale.X, scale.Z)),
        };
        float radius = Radius * across;
        return [new SolidShape<CapsuleForm>(this, new CapsuleForm(radius, MathF.Max(0, Height * along / 2 - radius)))];
    }
}
