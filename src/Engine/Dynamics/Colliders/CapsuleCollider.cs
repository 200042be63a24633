using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Dynamics;

/// <summary>A capsule; the height includes its round ends.</summary>
public sealed class CapsuleCollider : Collider
{
    Vector3 m_center;
    float m_radius = 0.5f;
    float m_height = 2;
    Axis m_direction = Axis.Y;

    [Authored]
    public Vector3 Center { get => m_center; set => Set(ref m_center, value); }

    [Authored]
    public float Radius { get => m_radius; set => Set(ref m_radius, value); }

    [Authored]
    public float Height { get => m_height; set => Set(ref m_height, value); }

    [Authored]
    public Axis Direction { get => m_direction; set => Set(ref m_direction, value); }

    private protected override Vector3 ShapeCenter => m_center;

    private protected override Quaternion ShapeTurn => m_direction switch
    {
        Axis.X => Angles.FromEuler(0, 0, 90),
        Axis.Z => Angles.FromEuler(90, 0, 0),
        _ => Quaternion.Identity,
    };

    private protected override ColliderShape[] CreateShapes(Vector3 scale)
    {
        scale = Vector3.Abs(scale);
        var (along, across) = m_direction switch
        {
            Axis.X => (scale.X, MathF.Max(scale.Y, scale.Z)),
            Axis.Z => (scale.Z, MathF.Max(scale.X, scale.Y)),
            _ => (scale.Y, MathF.Max(scale.X, scale.Z)),
        };
        float radius = m_radius * across;
        return [new SolidShape<CapsuleForm>(this, new CapsuleForm(radius, MathF.Max(0, m_height * along / 2 - radius)))];
    }
}
