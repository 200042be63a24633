using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>A rod with round ends; the height includes them.</summary>
public sealed class CapsuleCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public float Radius { get; set; } = 0.5f;

    [Authored]
    public float Height { get; set; } = 2;

    [Authored]
    public Axis Direction { get; set; } = Axis.Y;
}
