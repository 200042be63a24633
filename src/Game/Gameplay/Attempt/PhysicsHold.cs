using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>
/// Stops the physics while the player decides, and after a loss. Everything keeps its speed, so that towers still stand on moving
/// tables when the player goes on.
/// </summary>
sealed class PhysicsHold
{
    PhysicsMode m_prePauseSimulationMode;

    public bool IsPaused { get; private set; }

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
}
