using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Turning, and going to and fro.</summary>
public partial class Platform
{
    /// <summary>The first step that isn't held only starts the clock.</summary>
    const float StartDelay = 0.001f;

    /// <summary>Squared; below it the toys on the platform need no help to ride along.</summary>
    const float LeastPush = 0.01f;

    [Authored] bool m_rotate;

    /// <summary>In the platform's own axes.</summary>
    [Authored] Vector3 m_rotateAxis = Vector3.UnitZ;

    /// <summary>In degrees a second.</summary>
    [Authored] float m_rotateSpeed = 30;

    [Authored] Oscillation m_moveX = new();
    [Authored] Oscillation m_moveY = new() { Min = 0, Max = 2 };
    [Authored] Oscillation m_moveZ = new();

    /// <summary>
    /// Seconds from rest to full speed at the ends of the travel; 0 turns at once. Gentle turns leave toys standing.
    /// </summary>
    [Authored] float m_directionEaseTime = 0.5f;

    /// <summary>Seconds until everything runs at full speed when the level begins.</summary>
    [Authored] float m_startupTime = 1;

    Vector3 m_baseLocalPosition;
    Quaternion m_baseLocalRotation = Quaternion.Identity;
    Quaternion m_spin = Quaternion.Identity;
    Stroke m_x, m_y, m_z;
    float m_elapsed;
    Vector3 m_previousPosition;
    Quaternion m_previousRotation;
    bool m_hasPrevious;

    public bool IsRotating => m_rotate;

    public bool MovesHorizontally => m_moveX.Enabled || m_moveZ.Enabled;

    public bool MovesVertically => m_moveY.Enabled;

    public bool Animated => m_rotate || MovesHorizontally || MovesVertically;

    /// <summary>How far it goes to each side from where it was placed.</summary>
    public Bounds Travel => new(
        new Vector3(m_moveX.Reach.Min, m_moveY.Reach.Min, m_moveZ.Reach.Min),
        new Vector3(m_moveX.Reach.Max, m_moveY.Reach.Max, m_moveZ.Reach.Max));

    /// <summary>In the last physics step, in world space.</summary>
    public Vector3 LinearVelocity { get; set; }

    /// <summary>In radians a second.</summary>
    public Vector3 AngularVelocity { get; set; }

    /// <summary>The velocity of something that stands at a point of the world and rides along.</summary>
    public Vector3 PointVelocity(Vector3 worldPoint) =>
        LinearVelocity + Vector3.Cross(AngularVelocity, worldPoint - FramePosition);

    void BeginMotion(Rigidbody body)
    {
        (m_x, m_y, m_z) = (new Stroke(m_moveX), new Stroke(m_moveY), new Stroke(m_moveZ));
        m_baseLocalPosition = body.Owner.LocalPosition;
        m_baseLocalRotation = m_spin = body.Owner.LocalRotation;
        m_hasPrevious = false;
        m_elapsed = 0;
    }

    /// <summary>Resets the measured motion after a pause, so that the velocity doesn't jump.</summary>
    void ForgetMotion()
    {
        m_hasPrevious = false;
        LinearVelocity = AngularVelocity = Vector3.Zero;
    }

    void Move(Rigidbody body)
    {
        if (Level.IsHeld(Owner))
        {
            ForgetMotion();
            return;
        }

        float seconds = Time.PhysicsStep;
        bool isFirst = m_elapsed < StartDelay;
        m_elapsed += seconds;
        if (isFirst) return;

        float speedShare = m_startupTime > 0 ? Mathx.SmoothStep((m_elapsed - StartDelay) / m_startupTime) : 1;
        var way = new Vector3(
            m_x.Move(m_moveX, m_directionEaseTime, speedShare, seconds),
            m_y.Move(m_moveY, m_directionEaseTime, speedShare, seconds),
            m_z.Move(m_moveZ, m_directionEaseTime, speedShare, seconds));
        ApplyPoleScale(way.Y);
        if (m_rotate) Turn(speedShare * m_rotateSpeed * seconds);

        var position = m_baseLocalPosition + Vector3.Transform(way, m_baseLocalRotation);
        var rotation = m_spin;
        var parent = body.Owner.Parent;
        if (parent != null) (position, rotation) = (parent.ToWorld(position), parent.Rotation * rotation);
        TakePoleAlong(way);
        var (push, turnPush) = MeasureMotion(position, rotation, seconds);
        body.MoveTo(position, rotation);
        if (MathF.Max(MathF.Max(push.LengthSquared(), turnPush.LengthSquared()), AngularVelocity.LengthSquared()) > LeastPush)
            Obstacle.StabilizeIsland(this, push, turnPush, AngularVelocity, body.Position);
    }

    void Turn(float degrees)
    {
        var axis = m_rotateAxis.LengthSquared() > 1e-6f ? Vector3.Normalize(m_rotateAxis) : Vector3.UnitZ;
        m_spin = Quaternion.Normalize(m_spin * Quaternion.CreateFromAxisAngle(axis, degrees * Angles.ToRadians));
    }

    /// <summary>Updates the velocities and returns the accelerations.</summary>
    (Vector3 Linear, Vector3 Angular) MeasureMotion(Vector3 position, Quaternion rotation, float seconds)
    {
        (Vector3, Vector3) change = default;
        if (m_hasPrevious)
        {
            var linear = (position - m_previousPosition) / seconds;
            var angular = TurnBetween(m_previousRotation, rotation) / seconds;
            change = ((linear - LinearVelocity) / seconds, (angular - AngularVelocity) / seconds);
            (LinearVelocity, AngularVelocity) = (linear, angular);
        }

        (m_previousPosition, m_previousRotation, m_hasPrevious) = (position, rotation, true);
        return change;
    }

    /// <summary>The rotation vector (axis times angle in radians) along the shorter arc.</summary>
    static Vector3 TurnBetween(Quaternion from, Quaternion to)
    {
        var turn = to * Quaternion.Conjugate(from);
        if (turn.W < 0) turn = -turn;
        var axis = new Vector3(turn.X, turn.Y, turn.Z);
        float sine = axis.Length();
        return sine > 1e-6f ? axis * (2 * MathF.Atan2(sine, turn.W) / sine) : Vector3.Zero;
    }
}
