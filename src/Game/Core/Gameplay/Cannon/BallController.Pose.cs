using System.Numerics;
using Core.Boosters;
using Engine.Loop;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>Where the cannon looks.</summary>
public sealed partial class BallController
{
    /// <summary>Degrees by which the barrel is tilted up from the aim, as if for a lobbed shot.</summary>
    const float AimTilt = -10;

    const float MaxYaw = 80 * Angles.ToRadians;
    const float Tiny = 1e-5f;

    public Quaternion AimRotationFor(Vector3 target)
    {
        var armed = BoosterManager.Instance != null ? BoosterManager.Instance.Armed : null;
        if (armed != null && armed.TryGetStraightAim(this, target, out var straight))
            return CannonAimRotation(straight, 0);
        var start = m_ballRb != null ? m_ballRb.Position : MuzzlePosition;
        return CannonAimRotation(ComputeLaunchVelocity(start, target), AimTilt);
    }

    public Quaternion CannonAimRotation(Vector3 velocity, float tiltDegrees)
    {
        var direction = Normalize(velocity);
        float flat = MathF.Sqrt(direction.X * direction.X + direction.Z * direction.Z);
        if (flat > 1e-4f)
        {
            float yaw = Math.Clamp(MathF.Atan2(direction.X, direction.Z) * CannonHorizontalRotationMultiplier, -MaxYaw, MaxYaw);
            direction.X = flat * MathF.Sin(yaw);
            direction.Z = flat * MathF.Cos(yaw);
        }

        return Angles.LookRotation(direction, Vector3.UnitY) * Angles.FromEuler(tiltDegrees, 0, 0);
    }

    public void AimCannon(Vector3 velocity) => TurnCannonAtOnce(CannonAimRotation(velocity, AimTilt));

    void AimAtScreenPoint(Vector2 screenPos)
    {
        AimTarget = null;
        if (m_ballRb == null || Cannon == null || !IsTapInShootableArea(screenPos)) return;
        if (!TryComputeAimTarget(screenPos, out var target)) return;
        AimTarget = target;
        var rotation = AimRotationFor(target);
        if (CannonAimSmoothing > 0)
            rotation = Quaternion.Slerp(Cannon.Rotation, rotation, 1 - MathF.Exp(-CannonAimSmoothing * Time.Delta));
        Cannon.Rotation = rotation;
    }

    /// <summary>The muzzle is in its new place when the call returns.</summary>
    void TurnCannonAtOnce(Quaternion rotation)
    {
        if (Cannon == null) return;
        Cannon.Rotation = rotation;
        if (m_variants != null) m_variants.PoseModel();
    }

    static Vector3 Normalize(Vector3 v) => v.Length() is var length and > Tiny ? v / length : Vector3.Zero;
}
