using System.Numerics;
using Engine.Input;
using Engine.Maths;
using Engine.Objects;
using Engine.Physics;
using Foundation.Feedbacks;

namespace Driver.Samples;

/// <summary>For the sample scene of toys: a cannon that shoots where the player taps.</summary>
public sealed class TapCannon : Component
{
    const float FarAway = 100;

    [Authored] SceneObject m_barrel = null!;
    [Authored] SceneObject m_ballTemplate = null!;
    [Authored] float m_speed = 26;
    [Authored] float m_barrelLength = 1.3f;
    [Authored] float m_ballSeconds = 6;
    [Authored] Feedback m_shootFeedback = new();

    public override void OnUpdate()
    {
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Phase == TouchPhase.Ended) ShootAt(FindTarget(touch.Position));
        }
    }

    void ShootAt(Vector3 target)
    {
        var muzzle = m_barrel.Position;
        var direction = Aim(target - muzzle);

        // The barrel of the model points up.
        m_barrel.Rotation = Angles.LookRotation(direction, Vector3.UnitY) * Angles.FromEuler(90, 0, 0);
        var ball = m_ballTemplate.Clone();
        ball.Position = muzzle + direction * m_barrelLength;
        ball.Get<Rigidbody>()!.Velocity = direction * m_speed;
        ball.Destroy(m_ballSeconds);
        m_shootFeedback.Play();
    }

    /// <summary>Aims above the target by as much as the ball falls on its way.</summary>
    Vector3 Aim(Vector3 way)
    {
        float seconds = way.Length() / m_speed;
        return Vector3.Normalize(way - Physics.Gravity * (seconds * seconds / 2));
    }

    static Vector3 FindTarget(Vector2 pixel)
    {
        var ray = Engine.Drawing.Camera.Main!.ScreenToRay(pixel);
        return Physics.Raycast(ray, out var hit, FarAway) ? hit.Point : ray.At(FarAway / 4);
    }
}
