/*
 * Describes a box collider by centre and size, by default 1 along each axis.
 */
using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

public sealed class BoxCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public Vector3 Size { get; set; } = Vector3.One;
}
