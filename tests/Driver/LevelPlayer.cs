using System.Numerics;
using Core.Boosters;
using Core.Gameplay;
using Engine.Dynamics;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;
using Foundation.Promises.Extensions;

namespace Driver;

/// <summary>
/// Plays a level as a person would: taps the toy that would topple the most others, watches them fall, and tries another spot
/// when nothing came of it. Deterministic for a given seed.
/// </summary>
sealed class LevelPlayer(LevelPlayer.Style style = LevelPlayer.Style.Exact, int seed = 7)
{
    /// <summary>Toys within so many cells of the target are pushed by the ball.</summary>
    const float Reach = 2.6f;

    /// <summary>Toys above the target fall with it if they stand no further to the side, in front or behind.</summary>
    const float LoadReach = 1.2f;

    const float MovingSpeed = 1.5f, FallingSpeed = 4;

    /// <summary>The standard deviation of a person's tap, in cells.</summary>
    const float Scatter = 0.2f;

    /// <summary>A target's bonus for an explosive and its penalty for being hidden, measured in toys.</summary>
    const float TntWorth = 14, HiddenCost = 12;

    /// <summary>How many frames a finger stays on the screen.</summary>
    const int TouchFrames = 3;

    const double ShortestLook = 0.6;

    /// <summary>Seconds between shots while shots cost no balls.</summary>
    const double HurriedLook = 0.3;

    readonly Rng m_random = new((ulong)seed);
    readonly List<Obstacle> m_standing = [];
    double m_lastShot = double.NegativeInfinity, m_longestLook;
    int m_leftBefore;
    int m_vainShots;
    int m_touchedFrames;
    Vector2 m_place;

    public enum Style
    {
        /// <summary>Hits what it aims at, and waits for the outcome.</summary>
        Exact,

        /// <summary>Aims well, but with a person's scatter and impatience.</summary>
        Person,

        /// <summary>Taps any toy.</summary>
        Careless,
    }

    /// <summary>True once the level needs no more shots.</summary>
    public static bool IsOver => LevelController.Instance == null
        || LevelController.Instance.State is AttemptState.Won or AttemptState.Lost or AttemptState.OutOfMoves;

    /// <summary>A toy is in the air, on its way down.</summary>
    public static bool AnythingFalls => Obstacle.Alive.Any(static toy =>
        !toy.Completed && !toy.IsTouchingAnything() && VelocityOf(toy).Y < -MovingSpeed);

    public bool IsTouching => m_touchedFrames > 0;

    /// <summary>Adds one, and uses it at once.</summary>
    public static void Use(Booster booster)
    {
        BoosterManager.Add(booster, 1);
        if (booster.IsPreLevel) booster.RunAtLevelStartAsync(BallController.Instance).Forget();
        else if (booster.IsSequence) BoosterManager.Instance!.ActivateSequenceAsync(booster).Forget();
        else BoosterManager.Instance!.Toggle(booster);
    }

    /// <summary>Called before each frame.</summary>
    public void Play()
    {
        if (m_touchedFrames > 0) HoldTouch();
        else if (IsReady() && FindTarget() is { } target) Touch(target);
    }

    void HoldTouch()
    {
        if (++m_touchedFrames <= TouchFrames) return;
        m_touchedFrames = 0;
        m_lastShot = Time.Now;
        m_longestLook = style == Style.Exact ? 2.5 : m_random.Range(0.9f, 1.7f);
        PlayerInput.Report(new InputEvent(InputKind.TouchEnded, Engine.Input.Touch.MouseId, m_place));
    }

    void Touch(Vector2 place)
    {
        m_place = place;
        m_touchedFrames = 1;
        PlayerInput.Report(new InputEvent(InputKind.TouchBegan, Engine.Input.Touch.MouseId, place));
    }

    bool IsReady()
    {
        var controller = LevelController.Instance;
        var cannon = BallController.Instance;
        if (controller == null || controller.State != AttemptState.Playing || cannon == null || !cannon.CanShoot) return false;
        double waited = Time.Now - m_lastShot;
        if (controller.InfiniteMovesActive) return waited > HurriedLook;
        return waited > m_longestLook || (waited > ShortestLook && !AnythingMoves());
    }

    static bool AnythingMoves()
    {
        foreach (var toy in Obstacle.Alive)
        {
            if (!toy.Completed && VelocityOf(toy).Length() > MovingSpeed) return true;
        }

        return false;
    }

    Vector2? FindTarget()
    {
        var camera = LevelController.Instance!.GameplayCamera;
        m_standing.Clear();
        m_standing.AddRange(Obstacle.Alive.Where(IsWorthAShot));
        if (m_standing.Count == 0 || camera == null) return null;

        m_vainShots = m_standing.Count < m_leftBefore ? 0 : m_vainShots + 1;
        m_leftBefore = m_standing.Count;
        var aim = style == Style.Careless ? Ahead(m_standing[m_random.Below(m_standing.Count)]) : BestAim(camera.Owner.Position);
        float spread = style == Style.Exact ? Math.Min(m_vainShots, 4) * 0.05f : Scatter;
        var place = camera.WorldToScreen(aim + new Vector3(Deviation(), Deviation(), 0) * spread);
        return new Vector2(place.X, place.Y);
    }

    static bool IsWorthAShot(Obstacle toy) =>
        !toy.Completed && !Level.IsHeld(toy.Owner) && VelocityOf(toy).Length() < FallingSpeed;

    Vector3 BestAim(Vector3 eye)
    {
        var stage = LevelController.Instance!.CurrentStageRoot!;
        var wrecker = stage.GetAllBelow<WreckingBall>().Find(static ball => !ball.Released);
        if (m_vainShots < 2 && wrecker != null) return wrecker.Owner.GetBelow<WreckingBallSphere>()!.Owner.Position;

        float doubt = (style == Style.Exact ? 0 : 2) + (m_vainShots > 0 ? 3 : 0);
        return Ahead(m_standing.MaxBy(toy => Worth(toy) - (IsHidden(toy, eye) ? HiddenCost : 0) + m_random.Range(0f, doubt))!);
    }

    /// <summary>Scores a target by the toys that stand on it, which fall with it, and those around it, which may.</summary>
    float Worth(Obstacle toy)
    {
        float worth = toy is Tnt ? TntWorth : 0;
        var place = toy.Owner.Position;
        foreach (var other in m_standing)
        {
            var way = other.Owner.Position - place;
            if (way.Y > 0.5f && MathF.Max(MathF.Abs(way.X), MathF.Abs(way.Z)) < LoadReach) worth += 1;
            else if (way.Length() < Reach) worth += 0.6f;
        }

        return toy is Bouncer ? worth / 4 : worth;
    }

    /// <summary>Behind another toy or a machine.</summary>
    static bool IsHidden(Obstacle toy, Vector3 eye) =>
        Physics.Raycast(eye, Vector3.Normalize(toy.Owner.Position - eye), out var hit)
        && hit.Collider.Owner.GetAbove<Obstacle>() != toy;

    /// <summary>The position of a toy on a moving table at the time that the ball arrives.</summary>
    static Vector3 Ahead(Obstacle toy)
    {
        var cannon = BallController.Instance!;
        float flight = (toy.Owner.Position.Z - cannon.Owner.Position.Z) / cannon.InitialSpeed;
        return toy.Owner.Position + VelocityOf(toy) * flight;
    }

    static Vector3 VelocityOf(Obstacle toy) => toy.Body != null ? toy.Body.Velocity : Vector3.Zero;

    /// <summary>Close to a standard normal distribution.</summary>
    float Deviation() => m_random.Range(-1f, 1f) + m_random.Range(-1f, 1f) + m_random.Range(-1f, 1f);
}
