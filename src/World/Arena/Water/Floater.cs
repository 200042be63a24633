using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>A body that meets the water, and what it is.</summary>
readonly record struct Faller(Rigidbody Body, FloaterKind Kind, Ball? Ball, Obstacle? Obstacle)
{
    public bool IsGone => Body == null || !Body.Owner.IsActive;

    /// <summary>Balls and toys float, fade and make the large splashes.</summary>
    public bool IsMajor => Kind is FloaterKind.Ball or FloaterKind.Obstacle;

    /// <summary>The toy's extents in the world; none for other bodies.</summary>
    public Vector3 ToySize => Obstacle != null ? Vector3.Abs(Obstacle.Owner.LossyScale) * Obstacle.Size : Vector3.Zero;

    /// <summary>The longest side of a ball or toy in whole cells.</summary>
    public int Length
    {
        get
        {
            var size = ToySize;
            if (Ball != null && Ball.Owner.TryGet<SphereCollider>(out var sphere))
                size = 2 * sphere.Radius * Vector3.Abs(sphere.Owner.LossyScale);
            return Math.Max(1, (int)MathF.Round(MathF.Max(size.X, MathF.Max(size.Y, size.Z))));
        }
    }
}

/// <summary>What floats.</summary>
enum FloaterKind { Ball, Obstacle, Piece, Other }

/// <summary>A body just above the water.</summary>
sealed class ApproachingBody(Faller who)
{
    public Faller Who { get; } = who;

    /// <summary>The body's colliders that are inside the trigger box.</summary>
    public List<Collider> Colliders { get; } = new(4);

    public bool Splashed { get; set; }

    public LandingGeometry Geometry { get; set; }

    public Collider? LowestCollider(out float bottom)
    {
        Collider? lowest = null;
        bottom = float.PositiveInfinity;
        for (int i = Colliders.Count - 1; i >= 0; i--)
        {
            var collider = Colliders[i];
            if (collider == null || !collider.IsActiveAndEnabled) Colliders.RemoveAt(i);
            else if (collider.Bounds.Min.Y is var y && y < bottom) (lowest, bottom) = (collider, y);
        }

        return lowest;
    }
}

/// <summary>A body in the water.</summary>
sealed class Floater(Faller who)
{
    public Faller Who { get; } = who;

    /// <summary>Used for bodies other than toys.</summary>
    public float HalfHeight { get; set; }

    /// <summary>Used for toys, whose height depends on their rotation.</summary>
    public Vector3? HalfExtents { get; set; }

    public float EnteredAt { get; init; }

    public float NextRippleAt { get; set; }

    public BrokenPieceFader? Fader { get; set; }

    public float Alpha { get; set; } = 1;

    public Vector3 EntryVelocity { get; init; }

    public int SplashLength { get; init; }

    /// <summary>The body landed flat, and its splash waits until its middle is about to go under.</summary>
    public bool SplashPending { get; set; }

    public Vector3 PendingAt { get; set; }

    public float HalfHeightNow()
    {
        if (HalfExtents is not { } half) return HalfHeight;
        var up = Vector3.Transform(Vector3.UnitY, Quaternion.Conjugate(Who.Body.Rotation));
        return MathF.Max(0.05f, Vector3.Dot(Vector3.Abs(up), half));
    }
}
