using System.Numerics;

namespace Engine.Dynamics;

/// <summary>Two touching colliders as one of them sees it. Valid during the callback only: copy what is needed later.</summary>
public readonly ref struct Contact
{
    /// <summary>The receiver's collider.</summary>
    public required Collider Own { get; init; }

    public required Collider Other { get; init; }

    /// <summary>The body that the other collider belongs to; null for the ground and the like.</summary>
    public Rigidbody? OtherBody => Other.Body;

    /// <summary>The other body's velocity relative to the receiver, before the hit.</summary>
    public required Vector3 RelativeVelocity { get; init; }

    /// <summary>The total impulse on the receiver in this step, friction included.</summary>
    public required Vector3 Impulse { get; init; }

    /// <summary>One to four points; none when the contact ends.</summary>
    public required ReadOnlySpan<ContactPoint> Points { get; init; }
}

/// <summary>A point in which two colliders touch; the normal points towards the receiver of the callback.</summary>
public readonly record struct ContactPoint(Vector3 Position, Vector3 Normal);
