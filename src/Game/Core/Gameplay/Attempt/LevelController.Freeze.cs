/*
 * Stills the level's obstacles and switches the physics mode while play is stopped. Bodies that
 * are missing or kinematic are passed over. Pausing remembers the old mode and sets a flag, and
 * resuming needs that flag, so repeated calls of either do nothing.
 */
using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>Stops the physics while the player decides, and after a loss.</summary>
public sealed partial class LevelController
{
    bool m_physicsPausedByFail;
    PhysicsMode m_prePauseSimulationMode;

    void HaltObstaclePhysics()
    {
        foreach (var obstacle in m_obstacles)
        {
            if (!TryGetMovingBody(obstacle, out var body)) continue;
            // The old velocities aren't kept, so a body woken later starts from rest.
            body.Velocity = body.AngularVelocity = Vector3.Zero;
            body.Sleep();
        }
    }

    void WakeObstaclePhysics()
    {
        foreach (var obstacle in m_obstacles)
        {
            if (TryGetMovingBody(obstacle, out var body)) body.WakeUp();
        }
    }

    static bool TryGetMovingBody(Obstacle? obstacle, [NotNullWhen(true)] out Rigidbody? body)
    {
        body = obstacle != null ? obstacle.Body : null;
        return body != null && !body.IsKinematic;
    }

    void PausePhysicsForFail()
    {
        if (m_physicsPausedByFail) return;
        // Read before the switch; after it, Script would be saved as the mode to go back to.
        m_prePauseSimulationMode = Physics.Mode;
        Physics.Mode = PhysicsMode.Script;
        m_physicsPausedByFail = true;
    }

    void ResumePhysicsAfterFail()
    {
        if (!m_physicsPausedByFail) return;
        m_physicsPausedByFail = false;
        Physics.Mode = m_prePauseSimulationMode;
    }
}
