using System.Numerics;
using Core.Gameplay;
using Engine.Input;
using Engine.Loop;
using Engine.Maths;

namespace Driver;

/// <summary>
/// Plays a level as a person would: touches the toy that carries most of the others, watches them fall, and tries another
/// spot when nothing came of it. What it sees and does is the same in every run.
/// </summary>
sealed class LevelPlayer
{
    const float Reach = 2.6f;
    const float MovingSpeed = 1.5f;
    const double LongestLook = 2.5, ShortestLook = 0.6;

    /// <summary>How many frames a finger stays on the screen.</summary>
    const int TouchFrames = 3;

    readonly Rng m_random = new(7);
    double m_lastShot = double.NegativeInfinity;
    int m_leftBefore;
    int m_vainShots;
    int m_touchedFrames;
    Vector2 m_place;

    /// <summary>The level needs no more of the player.</summary>
    public static bool IsOver => LevelController.Instance == null
        || LevelController.Instance.State is AttemptState.Won or AttemptState.Lost or AttemptState.OutOfMoves;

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
        if (controller == null || controller.State != AttemptState.Playing || BallController.Instance == null || !BallController.Instance.CanShoot) return false;
        double waited = Time.Now - m_lastShot;
        return waited > LongestLook || (waited > ShortestLook && !AnythingMoves());
    }

    static bool AnythingMoves()
    {
        foreach (var toy in Obstacle.Alive)
        {
            if (!toy.Completed && toy.Body != null && toy.Body.Velocity.Length() > MovingSpeed) return true;
        }

        return false;
    }

    Vector2? FindTarget()
    {
        var camera = LevelController.Instance!.GameplayCamera;
        Obstacle? best = null;
        float bestScore = float.NegativeInfinity;
        int left = 0;
        foreach (var toy in Obstacle.Alive)
        {
            if (toy.Completed || Level.IsHeld(toy.Owner)) continue;
            left++;
            float score = CountNeighbours(toy) + (m_vainShots > 0 ? m_random.Range(0f, 3f) : 0);
            if (score > bestScore) (best, bestScore) = (toy, score);
        }

        if (best == null || camera == null) return null;
        m_vainShots = left < m_leftBefore ? 0 : m_vainShots + 1;
        m_leftBefore = left;
        float spread = Math.Min(m_vainShots, 4) * 0.2f;
        var offset = new Vector3(m_random.Range(-spread, spread), m_random.Range(-spread, spread), 0);
        var place = camera.WorldToScreen(best.Owner.Position + offset);
        return new Vector2(place.X, place.Y);
    }

    /// <summary>What stands on a toy falls with it; what stands beside it may.</summary>
    static float CountNeighbours(Obstacle toy)
    {
        float count = 0;
        var place = toy.Owner.Position;
        foreach (var other in Obstacle.Alive)
        {
            if (other.Completed || other == toy) continue;
            var way = other.Owner.Position - place;
            if (MathF.Abs(way.X) < Reach && way.Y > -0.5f) count += way.Y > 0.5f ? 1 : 0.5f;
        }

        return count;
    }
}
