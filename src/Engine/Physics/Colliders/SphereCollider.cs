using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>A ball. Under an uneven scale the largest one counts.</summary>
public sealed class SphereCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public float Radius { get; set; } = 0.5f;
}
