using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>Ties the body of its object to another body, or to a fixed point of the world. The two don't collide while it holds.</summary>
public abstract class Joint : Component
{
    private protected Joint() { }

    /// <summary>None ties the body to the world.</summary>
    [Authored]
    public Rigidbody? ConnectedBody { get; set; }

    /// <summary>Where the joint holds this body, in the object's own space.</summary>
    [Authored]
    public Vector3 Anchor { get; set; }

    /// <summary>
    /// Where it holds the other body, in that object's space, or in the world's without a body. Without a value it is
    /// the point where <see cref="Anchor"/> lies when the joint begins to hold.
    /// </summary>
    [Authored]
    public Vector3? ConnectedAnchor { get; set; }

    /// <summary>Lets the two bodies run into each other all the same.</summary>
    [Authored]
    public bool BodiesCollide { get; set; }

    /// <summary>The body that the joint stands on.</summary>
    public Rigidbody? Body => throw new NotImplementedException();
}
