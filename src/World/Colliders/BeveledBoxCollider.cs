using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>A box with cut edges, so that boxes slide off each other instead of catching.</summary>
public sealed class BeveledBoxCollider : ComputedCollider
{
    [Authored] public Vector3 Size { get; set; } = Vector3.One;

    /// <summary>The width that is cut off every edge.</summary>
    [Authored] public float Bevel { get; set; } = 0.05f;

    public override Vector3 SolidInertiaTensor(float mass)
    {
        var size = Size * Owner.LossyScale;
        var squares = size * size;
        return new Vector3(squares.Y + squares.Z, squares.X + squares.Z, squares.X + squares.Y) * (mass / 12);
    }

    protected override Vector3[] ComputeCorners() =>
        ConvexCollider.BeveledBox(Size, PhysicsHelpers.LowColliderQuality ? 0 : Bevel);
}
