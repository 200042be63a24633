using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Stops the physics while the player decides, and after a loss.</summary>
sealed class PhysicsHold
{
    PhysicsMode m_prePauseSimulationMode;

    public bool IsPaused { get; private set; }

    public static void HaltObstaclePhysics(List<Obstacle> obstacles)
    {
        foreach (var obstacle in obstacles)
        {
            if (!TryGetMovingBody(obstacle, out var body)) continue;
            body.Velocity = body.AngularVelocity = Vector3.Zero;
            body.Sleep();
        }
    }

    public static void WakeObstaclePhysics(List<Obstacle> obstacles)
    {
        foreach (var obstacle in obstacles)
        {
            if (TryGetMovingBody(obstacle, out var body)) body.WakeUp();
        }
    }

    public void PausePhysicsForFail()
    {
        if (IsPaused) return;
        m_prePauseSimulationMode = Physics.Mode;
        Physics.Mode = PhysicsMode.Script;
        IsPaused = true;
    }

    public void ResumePhysicsAfterFail()
    {
        if (!IsPaused) return;
        IsPaused = false;
        Physics.Mode = m_prePauseSimulationMode;
    }

    static bool TryGetMovingBody(Obstacle? obstacle, [NotNullWhen(true)] out Rigidbody? body)
    {
        body = obstacle != null ? obstacle.Body : null;
        return body != null && !body.IsKinematic;
    }
}
