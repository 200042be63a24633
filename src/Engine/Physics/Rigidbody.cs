using System.Numerics;
using Engine.Objects;

namespace Engine.Physics;

/// <summary>
/// Makes an object a body that falls, is pushed and pushes. All colliders on and below the object belong to it, down to
/// the next body. Moving the object, or anything above it, carries the body along and leaves its velocity alone.
/// </summary>
public sealed partial class Rigidbody : Component
{
    /// <summary>Moved by script only: it pushes others and nothing pushes it.</summary>
    [Authored]
    public bool IsKinematic { get; set; }

    [Authored]
    public bool UsesGravity { get; set; } = true;

    /// <summary>Draws the object between its last two physics poses, for smooth motion at any frame rate.</summary>
    [Authored]
    public bool IsInterpolated { get; set; }

    /// <summary>For fast bodies: looks ahead along the way, so that nothing thin is jumped over.</summary>
    [Authored]
    public bool IsSwept { get; set; }

    /// <summary>Off: the body passes through everything, and questions don't find it.</summary>
    [Authored]
    public bool Collides { get; set; } = true;

    /// <summary>A mask of layers that this body passes through, whatever the layer matrix says.</summary>
    [Authored]
    public int ExcludedLayers { get; set; }

    /// <summary>The share of speed lost in a second, roughly.</summary>
    [Authored]
    public float LinearDamping { get; set; }

    [Authored]
    public float AngularDamping { get; set; } = 0.05f;

    [Authored]
    public float MaxLinearSpeed { get; set; } = float.PositiveInfinity;

    /// <summary>In radians a second.</summary>
    [Authored]
    public float MaxAngularSpeed { get; set; } = Physics.DefaultMaxAngularSpeed;

    /// <summary>The colliders that belong to this body.</summary>
    public ReadOnlySpan<Collider> Colliders => throw new NotImplementedException();
}
