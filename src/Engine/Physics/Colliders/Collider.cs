using System.Numerics;
using Engine.Maths;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>
/// A shape that things run into. It belongs to the nearest body on or above its object; without one it is scenery.
/// Sizes are in the object's own space and follow its scale.
/// </summary>
public abstract class Collider : Component
{
    /// <summary>Lets everything through and reports who comes and goes.</summary>
    [Authored]
    public bool IsTrigger { get; set; }

    [Authored]
    public PhysicsMaterial? Material { get; set; }

    /// <summary>The body that the collider belongs to; none for scenery.</summary>
    public Rigidbody? Body => throw new NotImplementedException();

    /// <summary>The box around the collider in the world, as the object stands now.</summary>
    public Bounds Bounds => throw new NotImplementedException();

    /// <summary>The point of the collider nearest to a point of the world; the point itself if it lies inside.</summary>
    public Vector3 ClosestPoint(Vector3 worldPoint) => throw new NotImplementedException();

    private protected Collider() { }
}
