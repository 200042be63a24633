using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Deflects balls that hit its side, hardly moves itself, and makes their next hit count for more.</summary>
public sealed class Bouncer : Obstacle
{
    /// <summary>Without settings the bouncer is an ordinary toy.</summary>
    [Authored] BouncerSettings? m_settings;

    /// <summary>The velocities before this step's hits, which may have turned the bouncer over.</summary>
    Vector3 m_prevVelocity, m_prevAngularVelocity;

    Matrix4x4 m_prevWorldToLocal;
    bool m_justBounced;

    public override ObstacleType Type => ObstacleType.Bouncer;

    public override void OnEnable()
    {
        base.OnEnable();
        m_justBounced = false;
        m_prevWorldToLocal = Owner.WorldToLocal;
    }

    public override void OnPhysicsStep()
    {
        if (Body != null) (m_prevVelocity, m_prevAngularVelocity) = (Body.Velocity, Body.AngularVelocity);
        m_prevWorldToLocal = Owner.WorldToLocal;
        m_justBounced = false;
    }

    public override bool TakesBallImpactBoost(in ContactPoint contact) => !IsBouncySurface(contact.Position);

    /// <summary>Whether a point that was just hit lies between the two bands that don't bounce.</summary>
    public bool IsBouncySurface(Vector3 worldPoint) =>
        m_settings != null
        && Size.Y / 2 - MathF.Abs(Vector3.Transform(worldPoint, m_prevWorldToLocal).Y) > m_settings.CapZone(Size.Y);

    /// <summary>Called by a ball that hits the bouncer. True if it was sent away.</summary>
    /// <param name="ball">Its body.</param>
    /// <param name="velocityBefore">With which it came.</param>
    /// <param name="contact">Where it hit.</param>
    /// <param name="anyFace">The bands bounce, too.</param>
    public bool TryBounceBall(Rigidbody ball, Vector3 velocityBefore, in ContactPoint contact, bool anyFace)
    {
        if (m_settings == null || Completed || !(anyFace || IsBouncySurface(contact.Position))) return false;
        float speedBefore = velocityBefore.Length();
        if (speedBefore < m_settings.MinBallSpeed) return false;
        bool leaves = Vector3.Dot(ball.Velocity, contact.Normal) > 0.01f;
        var way = leaves ? ball.Velocity : Vector3.Reflect(velocityBefore, contact.Normal);
        float speed = speedBefore * m_settings.BallSpeedMultiplier;
        if (BallController.Instance != null)
            speed = MathF.Min(
                speed, MathF.Max(speedBefore, BallController.Instance.InitialSpeed * m_settings.MaxSpeedMultiplier));
        ball.Velocity = Vector3.Normalize(way) * speed;
        var component = ball.Get<Ball>();
        if (component != null)
            component.ArmImpactBoost(speed > 0.001f ? speedBefore * m_settings.BallImpactSpeedMultiplier / speed : 1);
        return true;
    }

    public override void OnContactBegin(in Contact contact)
    {
        base.OnContactBegin(contact);
        if (m_justBounced || m_settings == null || Completed || Body == null) return;
        var ball = contact.OtherBody != null ? contact.OtherBody.Get<Ball>() : null;
        if (ball == null || !IsBouncySurface(contact.Points[0].Position)) return;
        ball.PlayBouncerTrail(m_settings.BallTrailVfx, m_settings.BallTrailDuration);
        m_justBounced = true;
        UndoHit(Body, 1 - m_settings.PushFraction);
    }

    protected override SceneObject? ImpactVfxFor(in ContactPoint contact) =>
        m_settings != null && m_settings.BounceImpactVfx != null && IsBouncySurface(contact.Position)
            ? m_settings.BounceImpactVfx
            : base.ImpactVfxFor(contact);

    /// <summary>Undoes a share of the velocity change that the hit gave the bouncer.</summary>
    void UndoHit(Rigidbody body, float share)
    {
        body.AddForce((m_prevVelocity - body.Velocity) * share, ForceMode.VelocityChange);
        body.AddTorque((m_prevAngularVelocity - body.AngularVelocity) * share, ForceMode.VelocityChange);
    }

    /// <summary>Whether a rocket's path leads into the bouncer's side.</summary>
    /// <param name="from">Where the rocket is.</param>
    /// <param name="direction">A unit vector.</param>
    /// <param name="length">The length of the next segment of its path.</param>
    /// <param name="roundRadius">Of the rocket.</param>
    /// <param name="lookAhead">How much further to look.</param>
    public bool PiercingRoundMeetsBody(Vector3 from, Vector3 direction, float length, float roundRadius, float lookAhead)
    {
        if (m_settings == null || Completed) return false;
        if (!SurfaceAlong(from, direction, length + lookAhead, roundRadius, out float height)) return false;
        float scale = MathF.Max(MathF.Abs(Owner.LossyScale.Y), 1e-4f);
        return MathF.Abs(height) <= Size.Y / 2 + (roundRadius + lookAhead) / scale;
    }

    /// <summary>The bouncer is treated as an upright cylinder.</summary>
    /// <param name="height">Where the path reaches the side, above the bouncer's middle.</param>
    bool SurfaceAlong(Vector3 from, Vector3 direction, float reach, float roundRadius, out float height)
    {
        Vector3 start = Owner.ToLocal(from), way = Owner.VectorToLocal(direction);
        height = start.Y;
        var (flatStart, flatWay) = (new Vector2(start.X, start.Z), new Vector2(way.X, way.Z));
        float a = flatWay.LengthSquared();
        if (a < 1e-8f) return false;
        var scale = Vector3.Abs(Owner.LossyScale);
        float width = MathF.Max(scale.X, scale.Z);
        float radius = MathF.Min(Size.X, Size.Z) / 2 + roundRadius / (width > 1e-4f ? width : 1);
        float outside = flatStart.LengthSquared() - radius * radius;
        if (outside <= 0) return true;
        float b = Vector2.Dot(flatStart, flatWay), discriminant = b * b - a * outside;
        if (discriminant < 0) return false;
        float distance = (-b - MathF.Sqrt(discriminant)) / a;
        height += way.Y * distance;
        return distance >= 0 && distance <= reach;
    }
}
