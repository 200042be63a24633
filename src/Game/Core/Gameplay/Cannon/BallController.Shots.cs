using System.Numerics;
using Core.Boosters;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Sends balls on their way.</summary>
public sealed partial class BallController
{
    const float LeastSpeed = 0.001f;

    /// <summary>Seconds from a shot until the next ball is heard to drop in.</summary>
    const float LoadSoundDelay = 0.3f;

    /// <summary>Fires the loaded ball, or the armed booster in its place, and loads the next ball.</summary>
    public bool LaunchCurrentBall(Vector3 target)
    {
        var ball = m_ball;
        if (ball == null || m_ballRb == null) return false;
        if (!ball.ActiveSelf) ball.SetActive(true);
        TurnCannonAtOnce(AimRotationFor(target));
        KeepBallInMuzzle();
        ShowShot();
        bool isFree = BoosterManager.Instance != null && BoosterManager.Instance.TryFireArmed(this, target);
        if (!isFree) LaunchBall(ball, target);
        (m_ball, m_ballRb) = (null, null);
        if (LevelController.Instance != null) LevelController.Instance.NotifyMoveUsed(isFree);
        if (!m_enabled) return true;
        ResetBall();
        PlayLoadAsync().Forget();
        return true;
    }

    public Vector3 ComputeLaunchVelocity(Vector3 start, Vector3 target) => ComputeLaunchVelocity(start, target, InitialSpeed);

    /// <summary>The launch velocity of an arc onto the target at the given horizontal speed.</summary>
    public Vector3 ComputeLaunchVelocity(Vector3 start, Vector3 target, float speed)
    {
        var way = target - start;
        float distance = MathF.Sqrt(way.X * way.X + way.Z * way.Z);
        speed = MathF.Max(speed, LeastSpeed);
        if (distance < 0.001f) return Vector3.UnitY * speed;
        float seconds = distance / speed;
        return new Vector3(way.X / distance * speed, way.Y / seconds - Physics.Gravity.Y * seconds / 2, way.Z / distance * speed);
    }

    public void LaunchBall(SceneObject? ball, Vector3 target) => LaunchBall(ball, target, 0, true);

    /// <param name="ball">Needs a rigidbody, or nothing happens.</param>
    /// <param name="target">Where the ball comes down.</param>
    /// <param name="speed">Horizontal speed; 0 for that of a normal shot.</param>
    /// <param name="spin">Let it turn at random.</param>
    public void LaunchBall(SceneObject? ball, Vector3 target, float speed, bool spin)
    {
        if (ball == null || !ball.TryGet<Rigidbody>(out var body)) return;
        var velocity = ComputeLaunchVelocity(body.Position, target, speed > 0 ? speed : InitialSpeed);
        body.IsKinematic = false;
        body.UsesGravity = true;
        body.AddForce(velocity, ForceMode.VelocityChange);
        if (spin) ApplyRandomSpin(body);
        if (ball.TryGet<Ball>(out var flight)) flight.Launch(velocity);
    }

    /// <summary>Flies straight on, without falling.</summary>
    public void LaunchBallStraight(SceneObject? ball, Vector3 target, float speed, bool spin)
    {
        if (ball == null || !ball.TryGet<Rigidbody>(out var body)) return;
        var way = target - body.Position;
        if (way.LengthSquared() < 1e-4f) way = Vector3.UnitZ;
        var velocity = Vector3.Normalize(way) * MathF.Max(speed > 0 ? speed : InitialSpeed, LeastSpeed);
        TurnCannonAtOnce(CannonAimRotation(velocity, 0));
        body.IsKinematic = false;
        body.UsesGravity = false;
        body.Velocity = velocity;
        if (spin) ApplyRandomSpin(body);
        if (ball.TryGet<Ball>(out var flight)) flight.Launch(velocity);
    }

    public void ApplyRandomSpin(Rigidbody body)
    {
        float speed = Rng.Shared.Range(RandomSpinRange.X, RandomSpinRange.Y);
        body.MaxAngularSpeed = MathF.Max(body.MaxAngularSpeed, speed);
        body.AngularVelocity = Rng.Shared.OnSphere() * speed;
    }

    async Promise PlayLoadAsync()
    {
        await Promise.Wait(LoadSoundDelay);
        var level = LevelController.Instance;
        if (this == null || !m_enabled || !HasReadyBall || level == null || level.MovesRemaining <= 0) return;
        bool isLast = level.MovesRemaining == 1 && !level.InfiniteMovesActive;
        (isLast ? m_lastBallFeedback : m_loadFeedback)?.Play();
    }

    void ShowShot()
    {
        if (ActiveCannonAnimator != null) ActiveCannonAnimator.SetTrigger(Fire);
        var armed = BoosterManager.Instance != null ? BoosterManager.Instance.Armed : null;
        bool flashes = armed == null || armed.SpawnsCannonFireVfx;
        if (flashes && CannonFireVfxSpawnPos != null)
            Vfx.SpawnTransient(CannonFireVfxPrefab, CannonFireVfxSpawnPos.Position, CannonFireVfxSpawnPos.Rotation);
        m_shootFeedback?.Play();
    }
}
