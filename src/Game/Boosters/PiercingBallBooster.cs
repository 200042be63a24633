/*
 * Replaces the loaded ball with a rocket prefab and launches it, in a straight line or by the
 * cannon's ordinary launch, as the piercing settings say. Activation gives the cannon its launcher
 * look with a visible rocket, and both aiming and firing measure from that rocket's centre. Fire
 * hides the rocket once the real ball is launched; the launcher look goes later, after the delay
 * set in OnFired.
 */
using System.Numerics;
using Core.Gameplay;
using Engine.Maths;
using Foundation.Feedbacks;

namespace Core.Boosters;

/// <summary>Rocket: the next shot flies straight and bores through all toys on its line.</summary>
public sealed class PiercingBallBooster : Booster
{
    /// <summary>Squared distance below which a target gives no direction.</summary>
    const float MinDistanceSquared = 0.0001f;

    [Authored] SceneObject? m_piercingBallPrefab;

    /// <summary>0 for the speed of a normal shot.</summary>
    [Authored] float m_launchSpeed;

    [Authored] bool m_spin;
    [Authored] Feedback? m_fireFeedback;
    [Authored] float m_fireShakeStrength = 1;

    /// <summary>Seconds for which the launcher stays after the shot.</summary>
    [Authored] float m_postFireHold = 0.5f;

    /// <summary>Seconds for which the cannon keeps its aim after the shot.</summary>
    [Authored] float m_aimHold = 0.25f;

    [Authored] PiercingSettings m_piercing = new();

    public override bool SpawnsCannonFireVfx => false;

    public override void WarmUp(BoosterWarmupStage stage)
    {
        stage.SpawnBall(m_piercingBallPrefab);
        stage.SpawnEffect(m_piercing.ExplosionVfx);
    }

    /// <summary>
    /// The direction is not normalised. It starts at the model's rocket, or at the loaded ball if
    /// there is no rocket; with neither it stays zero, so the length test returns false.
    /// </summary>
    public override bool TryGetStraightAim(BallController cannon, Vector3 target, out Vector3 direction)
    {
        direction = default;
        if (!m_piercing.StraightFlight) return false;
        if (RocketCentre(cannon) is { } centre) direction = target - centre;
        else if (cannon.LoadedBallRb != null) direction = target - cannon.LoadedBallRb.Position;
        return direction.LengthSquared() > MinDistanceSquared;
    }

    public override void OnActivate(BallController cannon)
    {
        cannon.Model.SetCannonVariant(CannonVariant.Piercing);
        if (cannon.Model.Variants == null) return;
        cannon.Model.Variants.SetPiercingPitchLift(m_piercing.StraightFlight ? m_piercing.LaunchLift : 0);
        cannon.Model.Variants.SetPiercingRocketVisible(true);
    }

    public override void OnDeactivate(BallController cannon) => cannon.Model.SetCannonVariant(CannonVariant.Normal);

    public override void Fire(BallController cannon, Vector3 target)
    {
        // Null when the model has no rocket; the subtraction below then yields null as well, and
        // so does LaunchRotation.
        var start = RocketCentre(cannon);
        var ball = cannon.ReplaceLoadedBall(m_piercingBallPrefab, start, LaunchRotation(target - start));
        // Without a ball nothing is launched, so the rocket stays visible and neither the aim hold
        // nor the feedback starts.
        if (ball == null) return;
        if (ball.TryGet<Ball>(out var rocket)) rocket.ConfigurePiercing(m_piercing);
        if (m_piercing.StraightFlight) cannon.LaunchBallStraight(ball, target, m_launchSpeed, m_spin);
        else cannon.LaunchBall(ball, target, m_launchSpeed, m_spin);
        if (cannon.Model.Variants != null) cannon.Model.Variants.SetPiercingRocketVisible(false);
        cannon.HoldAim(m_aimHold);
        m_fireFeedback?.Play(1, Feedback.Type.Sfx | Feedback.Type.Haptic);
        m_fireFeedback?.Play(m_fireShakeStrength, Feedback.Type.CameraShake);
    }

    public override void OnFired(BallController cannon) => cannon.Model.SetCannonVariantDelayed(CannonVariant.Normal, m_postFireHold);

    static Vector3? RocketCentre(BallController cannon) =>
        cannon.Model.Variants != null && cannon.Model.Variants.TryGetPiercingRocketCentre(out var centre) ? centre : null;

    Quaternion? LaunchRotation(Vector3? toTarget)
    {
        // Within 0.01 units of the rocket there is no usable direction, and normalising a zero
        // vector would give NaN.
        if (toTarget is not { } way || way.LengthSquared() <= MinDistanceSquared) return null;
        // Uses the same lift that OnActivate passes to the cannon's pitch.
        if (m_piercing.StraightFlight) way = Ball.LiftLine(Vector3.Normalize(way), m_piercing.LaunchLift);
        return Angles.LookRotation(way, Vector3.UnitY);
    }
}
