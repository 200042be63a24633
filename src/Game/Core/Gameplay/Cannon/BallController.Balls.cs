using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>The ball in the cannon, and all that were ever loaded in this level.</summary>
public sealed partial class BallController
{
    readonly List<SceneObject> m_ballsCreated = [];

    SceneObject? m_ball;
    Rigidbody? m_ballRb;

    /// <summary>The loaded ball follows the barrel.</summary>
    bool m_ballInMuzzle;

    public bool HasReadyBall => m_ball != null && m_ballRb != null;

    public SceneObject? LoadedBall => m_ball;

    public Rigidbody? LoadedBallRb => m_ballRb;

    Vector3 MuzzlePosition => BallSpawnPosition != null ? BallSpawnPosition.Position : Owner.Position;

    /// <summary>Loads a ball unless one is loaded.</summary>
    public void ResetBall()
    {
        m_idleTimer = NotLoading;
        if (m_ball != null || BallPrefab == null) return;
        Load(CreateBall(BallPrefab, MuzzlePosition, Quaternion.Identity), inMuzzle: true);
        if (m_ballRb != null) m_ballRb.Mass *= BallMassMultiplier;
        SyncLoadedBallVisibility();
    }

    /// <summary>Takes the loaded ball away and loads a new one.</summary>
    public void ConsumeBall()
    {
        DropLoadedBall();
        ResetBall();
    }

    /// <summary>Takes all balls away and loads a new one.</summary>
    public void ResetEverything()
    {
        DestroyBalls();
        ResetBall();
        m_idleTimer = ResetPause;
    }

    /// <summary>Takes all balls away and stops the shooting.</summary>
    public void ClearBalls()
    {
        SetEnabled(false);
        DestroyBalls();
    }

    /// <summary>Puts a ball of another kind into the cannon.</summary>
    public SceneObject? ReplaceLoadedBall(SceneObject? template, Vector3? position = null, Quaternion? rotation = null)
    {
        if (template == null || m_ball == null) return m_ball;
        DropLoadedBall();
        Load(CreateBall(template, position ?? MuzzlePosition, rotation ?? Quaternion.Identity), inMuzzle: position == null);
        return m_ball;
    }

    /// <summary>A further ball at the muzzle, which is not loaded.</summary>
    public SceneObject? SpawnExtraBall() =>
        BallPrefab != null ? CreateBall(BallPrefab, MuzzlePosition, Quaternion.Identity) : null;

    SceneObject CreateBall(SceneObject template, Vector3 position, Quaternion rotation)
    {
        var ball = template.Clone(position, rotation);
        if (Owner.Scene is { } scene && ball.Scene != scene) Scenes.Move(ball, scene);
        if (ball.TryGet<Rigidbody>(out var body))
        {
            body.IsKinematic = true;
            body.UsesGravity = false;
        }

        if (BallColliderRadius > 0 && ball.TryGet<SphereCollider>(out var sphere)) sphere.Radius = BallColliderRadius;
        m_ballsCreated.Add(ball);
        return ball;
    }

    void Load(SceneObject ball, bool inMuzzle) => (m_ball, m_ballRb, m_ballInMuzzle) = (ball, ball.Get<Rigidbody>(), inMuzzle);

    void KeepBallInMuzzle()
    {
        if (m_ball != null && m_ballInMuzzle) m_ball.Position = MuzzlePosition;
    }

    void DropLoadedBall()
    {
        if (m_ball != null)
        {
            m_ballsCreated.Remove(m_ball);
            DestroyBall(m_ball);
        }

        (m_ball, m_ballRb) = (null, null);
    }

    void DestroyBalls()
    {
        foreach (var ball in m_ballsCreated) DestroyBall(ball);
        m_ballsCreated.Clear();
        (m_ball, m_ballRb) = (null, null);
        m_idleTimer = NotLoading;
    }

    /// <summary>Also removes the ball from physics at once.</summary>
    static void DestroyBall(SceneObject? ball)
    {
        if (ball == null) return;
        ball.SetActive(false);
        ball.Destroy();
    }

    /// <summary>Hides the loaded ball for cannons whose model shows its own ammunition.</summary>
    void SyncLoadedBallVisibility()
    {
        if (m_ball == null) return;
        bool isShown = !CannonSwapActive && (m_variants == null || !m_variants.HidesLoadedBall);
        if (m_ball.ActiveSelf != isShown) m_ball.SetActive(isShown);
    }
}
