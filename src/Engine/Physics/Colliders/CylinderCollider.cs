/*
 * Describes a cylinder collider by centre, radius and height; the defaults make it 1 wide and 1
 * high.
 */
using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>An upright can.</summary>
public sealed class CylinderCollider : Collider
{
    [Authored]
    public Vector3 Center { get; set; }

    [Authored]
    public float Radius { get; set; } = 0.5f;

    [Authored]
    public float Height { get; set; } = 1;
}
