using System.Numerics;
using Engine.Animation;
using Engine.Drawing;
using Engine.Dynamics;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Engine.UI.Events;
using Foundation.Feedbacks;

namespace Core.Gameplay;

/// <summary>The player's hand: keeps a ball in the cannon, turns a touch into an aim and its end into a shot.</summary>
public sealed class BallController : Component
{
    /// <summary>The cannon's trigger for its recoil.</summary>
    public static readonly int Fire = Animator.HashOf("Fire");

    /// <summary>Timer value while no ball is being loaded.</summary>
    const float NotLoading = -1;

    /// <summary>Seconds after <see cref="ResetEverything"/>, so that the tap that opened the level shoots nothing.</summary>
    const float ResetPause = 0.25f;

    /// <summary>How far apart the presses of a double click are at most, as a share of the window's height.</summary>
    const float DoubleClickDistance = 0.02f;

    const float LeastSpeed = 0.001f;

    /// <summary>Seconds from a shot until the next ball is heard to drop in.</summary>
    const float LoadSoundDelay = 0.3f;

    /// <summary>Degrees by which the barrel is tilted up from the aim, as if for a lobbed shot.</summary>
    const float AimTilt = -10;

    const float MaxYaw = 80 * Angles.ToRadians;
    const float Tiny = 1e-5f;

    /// <summary>Seconds without shooting after the free shots have ended: the player's finger may still be down.</summary>
    [Authored] float m_postInfiniteLockout = 0.5f;

    /// <summary>The radius of the collider of every ball; 0 leaves each its own.</summary>
    [Authored] float m_ballColliderRadius;

    [Authored] Feedback? m_shootFeedback;

    /// <summary>The next ball drops into the barrel.</summary>
    [Authored] Feedback? m_loadFeedback;

    /// <summary>The same, when it is the last one.</summary>
    [Authored] Feedback? m_lastBallFeedback;

    /// <summary>Seconds between the shots of a finger that stays down while shots are free.</summary>
    [Authored] float m_autoShootCooldown = 0.5f;

    /// <summary>The share of the screen below which no tap shoots, while no tables are known.</summary>
    [Authored] float m_bottomDeadZoneFraction = 0.25f;

    /// <summary>Seconds after a shot in which a further press at the same place is the second half of a double click.</summary>
    [Authored] float m_doubleClickTime;

    /// <summary>A finger that went down too early, as while the next tables arrived, aims as soon as the player may shoot.</summary>
    [Authored] bool m_hearsEarlyFingers;

    [Authored] float m_cannonScaleTweenDuration = 0.2f;

    readonly LoadedBalls m_balls;
    ScreenAim m_aim = null!;

    /// <summary>The level allows shooting.</summary>
    bool m_enabled;

    float m_idleTimer = NotLoading;
    float m_aimHoldTimer;

    bool m_aiming;
    int m_aimPointerId;

    /// <summary>A finger that went down beside the interface and has yet to aim.</summary>
    int? m_waitingPointerId;

    double m_aimStart;
    float m_autoShootTimer;

    /// <summary>The last shot by touch.</summary>
    double m_shotTime = double.MinValue;
    Vector2 m_shotPoint;

    public BallController() => m_balls = new LoadedBalls(this);

    /// <summary>The cannon of the open gameplay scene.</summary>
    public static BallController? Instance { get; private set; }

    /// <summary>Null until the first level has been opened.</summary>
    public static ICannonBoosters? Boosters { get; set; }

    /// <summary>Something above the level takes all input.</summary>
    public static bool InputBlocked { get; set; }

    /// <summary>The horizontal speed of a shot, in units a second.</summary>
    [Authored] public float InitialSpeed { get; set; } = 5;

    /// <summary>The slowest and the fastest spin of a shot, in radians a second.</summary>
    [Authored] public Vector2 RandomSpinRange { get; set; } = new(10, 25);

    /// <summary>How far before a surface the aim lies.</summary>
    [Authored] public float AimContactOffset { get; set; } = 0.5f;

    /// <summary>Where balls are created.</summary>
    [Authored] public SceneObject? BallSpawnPosition { get; set; }

    /// <summary>Turns towards the aim.</summary>
    [Authored] public SceneObject? Cannon { get; set; }

    [Authored] public Animator? CannonAnimator { get; set; }

    [Authored] public SceneObject? CannonFireVfxPrefab { get; set; }

    [Authored] public SceneObject? CannonFireVfxSpawnPos { get; set; }

    /// <summary>Exaggerates the cannon's sideways turn, so that it is visible.</summary>
    [Authored] public float CannonHorizontalRotationMultiplier { get; set; } = 1.5f;

    /// <summary>How fast the cannon follows the finger; 0 for at once.</summary>
    [Authored] public float CannonAimSmoothing { get; set; } = 15;

    [Authored] public SceneObject? BallPrefab { get; set; }

    /// <summary>Scales the blast where a ball first hits a toy.</summary>
    public float FirstContactForceMultiplier { get; private set; } = 1;

    public float BallMassMultiplier { get; private set; } = 1;

    public float BallColliderRadius { get; private set; }

    public bool HasReadyBall => m_balls.Current != null && m_balls.CurrentBody != null;

    public SceneObject? LoadedBall => m_balls.Current;

    public Rigidbody? LoadedBallRb => m_balls.CurrentBody;

    /// <summary>Where the ball goes if the finger is lifted now; null if nowhere.</summary>
    public Vector3? AimTarget { get; private set; }

    public CannonModel Model { get; private set; } = null!;

    public bool CanShoot =>
        m_enabled && m_idleTimer <= 0 && !InfiniteLockoutActive && !Model.CannonSwapActive
        && !SequenceBoosterRunning && !Model.CannonSwapPending
        && m_aimHoldTimer <= 0 && HasReadyBall;

    public bool SequenceBoosterRunning => Boosters is { SequenceRunning: true };

    public bool SequenceBoosterArmed => Boosters is { SequenceArmed: true };

    public bool InfiniteLockoutActive => m_enabled && LevelInPlay.Current is var level && level != null
        && level.InfiniteMoves is { IsActive: false, EndTime: > 0 and var end } && Time.Now < end + m_postInfiniteLockout;

    /// <summary>A ball is on its way that can still hit a toy.</summary>
    public bool HasBallInPlay => m_balls.AnyInPlay;

    static bool ShotsAreFree => LevelInPlay.Current != null && LevelInPlay.Current.InfiniteMoves.IsActive;

    internal Vector3 MuzzlePosition => BallSpawnPosition != null ? BallSpawnPosition.Position : Owner.Position;

    public override void OnCreate()
    {
        Instance = this;
        m_aim = new ScreenAim(this, m_bottomDeadZoneFraction);
        Model = new CannonModel(this, m_cannonScaleTweenDuration);
    }

    public override void OnEnable()
    {
        FirstContactForceMultiplier = Config.Get("first_contact_force_multiplier", 1);
        BallMassMultiplier = Config.Get("ball_mass_multiplier", 1);
        BallColliderRadius = Config.Get("ball_collider_radius", m_ballColliderRadius);
    }

    /// <summary>Routines stop with the component and get no chance to clean up.</summary>
    public override void OnDisable()
    {
        m_waitingPointerId = null;
        Model.CancelPendingCannonScale();
        Model.CancelPendingCannonVariant();
    }

    public override void OnDestroy() => Model.EndScaling();

    public override void OnUpdate()
    {
        if (!m_aiming) LookForPointer();
        if (!m_enabled) return;
        if (m_idleTimer > 0)
        {
            CancelAim();
            WaitForBall();
            return;
        }

        SyncLoadedBallVisibility();
        if (AimIsBlocked()) CancelAim();
        else if (m_aiming) FollowPointer();
        else if (m_waitingPointerId is { } pointerId) BeginAim(pointerId);
    }

    /// <summary>Once the barrel is posed: the ball would show through its side while the cannon turns.</summary>
    public override void OnLateUpdate() => m_balls.KeepInMuzzle();

    /// <summary>Called by the level: the player may shoot, or not.</summary>
    public void SetEnabled(bool enabled)
    {
        CancelAim();
        m_enabled = enabled;
        m_idleTimer = NotLoading;
        if (!enabled) Boosters?.Disarm();
    }

    /// <summary>The cannon keeps its pose, and shoots nothing, for at least that many seconds.</summary>
    public void HoldAim(float seconds) => m_aimHoldTimer = MathF.Max(m_aimHoldTimer, seconds);

    void WaitForBall()
    {
        m_idleTimer -= Time.Delta;
        if (m_idleTimer <= 0) ResetBall();
    }

    bool AimIsBlocked()
    {
        if (InputBlocked || SequenceBoosterRunning || SequenceBoosterArmed) return true;
        if (InfiniteLockoutActive || Model.CannonSwapActive || Model.CannonSwapPending) return true;
        if (m_aimHoldTimer > 0)
        {
            m_aimHoldTimer -= Time.Delta;
            return true;
        }

        return LevelInPlay.Current != null && LevelInPlay.Current.IsInputLocked;
    }

    /// <summary>Loads a ball unless one is loaded.</summary>
    public void ResetBall()
    {
        m_idleTimer = NotLoading;
        if (m_balls.Current != null || BallPrefab == null) return;
        m_balls.Load(BallPrefab);
        if (LoadedBallRb != null) LoadedBallRb.Mass *= BallMassMultiplier;
        SyncLoadedBallVisibility();
    }

    /// <summary>Takes the loaded ball away and loads a new one.</summary>
    public void ConsumeBall()
    {
        m_balls.Drop();
        ResetBall();
    }

    /// <summary>Takes all balls away and loads a new one.</summary>
    public void ResetEverything()
    {
        m_balls.DestroyAll();
        ResetBall();
        m_idleTimer = ResetPause;
    }

    /// <summary>Takes all balls away and stops the shooting.</summary>
    public void ClearBalls()
    {
        SetEnabled(false);
        m_balls.DestroyAll();
    }

    /// <summary>Puts a ball of another kind into the cannon.</summary>
    public SceneObject? ReplaceLoadedBall(SceneObject? template, Vector3? position = null, Quaternion? rotation = null)
    {
        if (template == null || m_balls.Current == null) return m_balls.Current;
        m_balls.Drop();
        m_balls.Load(template, position, rotation);
        return m_balls.Current;
    }

    /// <summary>A further ball at the muzzle, which is not loaded.</summary>
    public SceneObject? SpawnExtraBall() =>
        BallPrefab != null ? m_balls.Create(BallPrefab, MuzzlePosition, Quaternion.Identity) : null;

    /// <summary>Hides the loaded ball for cannons whose model shows its own ammunition.</summary>
    void SyncLoadedBallVisibility() => m_balls.Show(!Model.HidesBall);

    /// <summary>Touches below the tables' lower edge on the screen are not shots.</summary>
    /// <param name="toysBelow">Where toys are lower still; those that only fall there are no targets.</param>
    public void SetBottomDeadZone(IReadOnlyList<Table> tables, Camera camera, Bounds? toysBelow = null) =>
        m_aim.SetTables(tables, camera, toysBelow ?? Bounds.Empty);

    public void ResetBottomDeadZone() => m_aim.SetTables(null, null, Bounds.Empty);

    public bool IsTapInShootableArea(Vector2 screenPos) => m_aim.IsInShootableArea(screenPos);

    /// <summary>Cancels the current aim, so that its release fires nothing.</summary>
    public void CancelAim() => (m_aiming, AimTarget) = (false, null);

    void LookForPointer()
    {
        if (!m_hearsEarlyFingers) m_waitingPointerId = null;
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Phase == TouchPhase.Began && !EventSystem.IsPointerOverUi(touch.Id)) m_waitingPointerId = touch.Id;
            else if (touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled && touch.Id == m_waitingPointerId) m_waitingPointerId = null;
        }
    }

    void BeginAim(int pointerId)
    {
        m_waitingPointerId = null;
        m_aiming = true;
        m_aimPointerId = pointerId;
        m_aimStart = Time.UnscaledNow;
        m_autoShootTimer = 0;
        FollowPointer();
    }

    void FollowPointer()
    {
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Id != m_aimPointerId) continue;
            Follow(touch);
            return;
        }

        CancelAim();
    }

    void Follow(in Touch touch)
    {
        switch (touch.Phase)
        {
            case TouchPhase.Ended:
                CancelAim();
                if (!IsSecondClick(touch.Position)) TryShootTap(touch.Position, touch.Id);
                break;
            case TouchPhase.Cancelled:
                CancelAim();
                break;
            default:
                AimAtScreenPoint(touch.Position);
                TickHoldAutoShoot(touch.Position);
                break;
        }
    }

    /// <summary>A double click is one shot, unless shots are free.</summary>
    bool IsSecondClick(Vector2 screenPos) =>
        !ShotsAreFree && m_aimStart - m_shotTime < m_doubleClickTime
        && Vector2.Distance(screenPos, m_shotPoint) < DoubleClickDistance * Screen.Height;

    void TickHoldAutoShoot(Vector2 screenPos)
    {
        if (!ShotsAreFree) return;
        m_autoShootTimer += Time.Delta;
        if (m_autoShootTimer < m_autoShootCooldown) return;
        m_autoShootTimer = 0;
        TryShootTap(screenPos, m_aimPointerId);
    }

    void TryShootTap(Vector2 screenPos, int pointerId)
    {
        if (EventSystem.IsPointerOverUi(pointerId)) return;
        if (IsTapInShootableArea(screenPos) && m_aim.TryFindTarget(screenPos, out var target))
        {
            if (LaunchCurrentBall(target)) (m_shotTime, m_shotPoint) = (Time.UnscaledNow, screenPos);
        }
        else if (!ShotsAreFree && LevelInPlay.Current != null) LevelInPlay.Current.NotifyTapMissed();
    }

    void AimAtScreenPoint(Vector2 screenPos)
    {
        AimTarget = null;
        if (LoadedBallRb == null || Cannon == null || !IsTapInShootableArea(screenPos)) return;
        if (!m_aim.TryFindTarget(screenPos, out var target)) return;
        AimTarget = target;
        var rotation = AimRotationFor(target);
        if (CannonAimSmoothing > 0)
            rotation = Quaternion.Slerp(Cannon.Rotation, rotation, 1 - MathF.Exp(-CannonAimSmoothing * Time.Delta));
        Cannon.Rotation = rotation;
    }

    public Quaternion AimRotationFor(Vector3 target)
    {
        if (Boosters != null && Boosters.TryGetStraightAim(this, target, out var straight)) return CannonAimRotation(straight, 0);
        var start = LoadedBallRb != null ? LoadedBallRb.Position : MuzzlePosition;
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

    public void AimCannon(Vector3 velocity) => Model.TurnAtOnce(CannonAimRotation(velocity, AimTilt));

    static Vector3 Normalize(Vector3 v) => v.Length() is var length and > Tiny ? v / length : Vector3.Zero;

    /// <summary>Fires the loaded ball, or the armed booster in its place, and loads the next ball.</summary>
    public bool LaunchCurrentBall(Vector3 target)
    {
        var ball = LoadedBall;
        if (ball == null || LoadedBallRb == null) return false;
        if (!ball.ActiveSelf) ball.SetActive(true);
        Model.TurnAtOnce(AimRotationFor(target));
        m_balls.KeepInMuzzle();
        ShowShot();
        bool isFree = Boosters != null && Boosters.TryFireArmed(this, target);
        if (!isFree) LaunchBall(ball, target);
        m_balls.Release();
        if (LevelInPlay.Current != null) LevelInPlay.Current.NotifyMoveUsed(isFree);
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
        target = OverTables(ball, body.Position, target, out float rise);
        speed = TableEdges.SpeedOfArc(target - body.Position, rise, speed > 0 ? speed : InitialSpeed);
        var velocity = ComputeLaunchVelocity(body.Position, target, speed);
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

        // It rises first, and comes to its target from above.
        var start = body.Position with { Y = MathF.Max(body.Position.Y, target.Y) };
        target = OverTables(ball, start, target, out _);
        var way = target - body.Position;
        if (way.LengthSquared() < 1e-4f) way = Vector3.UnitZ;
        var velocity = Vector3.Normalize(way) * MathF.Max(speed > 0 ? speed : InitialSpeed, LeastSpeed);
        Model.TurnAtOnce(CannonAimRotation(velocity, 0));
        body.IsKinematic = false;
        body.UsesGravity = false;
        body.Velocity = velocity;
        if (spin) ApplyRandomSpin(body);
        if (!ball.TryGet<Ball>(out var flight)) return;
        flight.SetStraightTarget(target);
        flight.Launch(velocity);
    }

    static Vector3 OverTables(SceneObject ball, Vector3 start, Vector3 target, out float rise)
    {
        rise = 0;
        return ball.TryGet<Ball>(out var flight) ? TableEdges.Clear(start, target, flight.WorldRadius, out rise) : target;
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
        var level = LevelInPlay.Current;
        if (this == null || !m_enabled || !HasReadyBall || level == null || level.MovesRemaining <= 0) return;
        bool isLast = level.MovesRemaining == 1 && !level.InfiniteMoves.IsActive;
        (isLast ? m_lastBallFeedback : m_loadFeedback)?.Play();
    }

    void ShowShot()
    {
        if (Model.ActiveCannonAnimator != null) Model.ActiveCannonAnimator.SetTrigger(Fire);
        bool flashes = Boosters == null || Boosters.SpawnsCannonFireVfx;
        if (flashes && CannonFireVfxSpawnPos != null)
            Vfx.SpawnTransient(CannonFireVfxPrefab, CannonFireVfxSpawnPos.Position, CannonFireVfxSpawnPos.Rotation);
        m_shootFeedback?.Play();
    }
}
