using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Balls and rockets: each counts once, and sends the pinata swinging further than it would go by itself.</summary>
public sealed partial class Pinata
{
    /// <summary>Squared length below which a vector has no direction.</summary>
    const float NoDirection = 1e-6f;

    readonly HashSet<Ball> m_countedBalls = [];

    /// <summary>The momentum that a hit gives, as a multiple of the ball's own.</summary>
    [Authored] float m_hitMomentumMultiplier = 4;

    /// <summary>How far a hit's direction is turned towards the horizontal.</summary>
    [Authored] float m_hitFlatten = 0.6f;

    /// <summary>No hit makes the body faster; 0 sets no limit.</summary>
    [Authored] float m_hitMaxSpeed = 20;

    /// <summary>Something began to touch the hanging body.</summary>
    public void OnBodyCollision(in Contact contact)
    {
        if (IsFrozenForStageSlide || Completed || contact.OtherBody == null) return;
        var other = contact.OtherBody.Owner;
        if (!m_firstContactExploded && !m_body.IsKinematic && contact.Points.Length > 0 && other.TryGet(out Obstacle? obstacle))
        {
            m_firstContactExploded = true;
            ApplyFirstContactExplosion(contact.Points[0].Position, obstacle);
        }

        if (other.Tag != "Ball" || !other.TryGet(out Ball? ball) || !m_countedBalls.Add(ball)) return;
        ReleaseBody();
        var direction = HitDirection(contact);
        // The contact itself has passed the ball's momentum on once.
        Push(direction, contact.RelativeVelocity.Length() * contact.OtherBody.Mass * MathF.Max(m_hitMomentumMultiplier - 1, 0));
        TakeHit();
    }

    /// <summary>A rocket flies through the pinata.</summary>
    /// <param name="round">The rocket's ball.</param>
    /// <param name="direction">Of the flight.</param>
    /// <param name="roundMass">The mass of a normal ball.</param>
    public void PierceStrike(Ball round, Vector3 point, Vector3 direction, float speed, float roundMass)
    {
        if (Completed || round == null || !m_countedBalls.Add(round)) return;
        ReleaseBody();
        if (direction.LengthSquared() > NoDirection)
            Push(Flatten(Vector3.Normalize(direction)), speed * roundMass * m_hitMomentumMultiplier);
        TakeHit();
    }

    void ReleaseBody()
    {
        m_returnAssistArmed = true;
        if (!m_body.IsKinematic) return;
        m_body.IsKinematic = false;
        m_body.WakeUp();
    }

    void Push(Vector3 direction, float momentum)
    {
        if (momentum > 0) m_body.Velocity = Capped(m_body.Velocity + direction * (momentum / m_body.Mass));
    }

    Vector3 Capped(Vector3 velocity)
    {
        float speed = velocity.Length();
        return m_hitMaxSpeed > 0 && speed > m_hitMaxSpeed ? velocity * (m_hitMaxSpeed / speed) : velocity;
    }

    /// <summary>The direction of the hit, always pointing away from the ball.</summary>
    Vector3 HitDirection(in Contact contact)
    {
        var from = contact.Points.Length > 0 ? contact.Points[0].Position : contact.OtherBody!.Position;
        var direction = m_body.WorldCenterOfMass - from;
        if (contact.Impulse.LengthSquared() >= NoDirection)
            direction = Vector3.Dot(contact.Impulse, direction) < 0 ? -contact.Impulse : contact.Impulse;
        return direction.LengthSquared() < NoDirection ? Vector3.Zero : Flatten(Vector3.Normalize(direction));
    }

    /// <summary>Turns a direction towards the horizontal.</summary>
    Vector3 Flatten(Vector3 direction)
    {
        float across = MathF.Sqrt(direction.X * direction.X + direction.Z * direction.Z);
        if (across * across <= NoDirection) return direction;
        var (rise, run) = MathF.SinCos(MathF.Atan2(direction.Y, across) * (1 - Math.Clamp(m_hitFlatten, 0, 1)));
        return new Vector3(direction.X / across * run, rise, direction.Z / across * run);
    }
}
