using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Endless Balls: a period of free shots. It begins with the next shot and pauses during stage changes.</summary>
public sealed partial class LevelController
{
    float m_infiniteMovesDuration;
    float m_infiniteMovesPausedRemaining;

    /// <summary>Granted, and waiting for the next shot.</summary>
    public bool InfiniteMovesPending { get; private set; }

    public bool InfiniteMovesPaused { get; private set; }

    /// <summary>In game time; 0 if no period has started.</summary>
    public double InfiniteMovesEndTime { get; private set; }

    public bool InfiniteMovesActive =>
        !m_success && !m_fail && (InfiniteMovesPending || InfiniteMovesPaused || Time.Now < InfiniteMovesEndTime);

    /// <summary>The share of the time that is left.</summary>
    public float InfiniteMovesRemaining01
    {
        get
        {
            if (InfiniteMovesPending) return 1;
            if (m_infiniteMovesDuration <= 0) return 0;
            double left = InfiniteMovesPaused ? m_infiniteMovesPausedRemaining : InfiniteMovesEndTime - Time.Now;
            return (float)Math.Clamp(left / m_infiniteMovesDuration, 0, 1);
        }
    }

    public void GrantInfiniteMoves(float seconds)
    {
        ClearInfiniteMoves();
        InfiniteMovesPending = true;
        m_infiniteMovesDuration = seconds;
    }

    public void ClearInfiniteMoves()
    {
        InfiniteMovesPaused = InfiniteMovesPending = false;
        InfiniteMovesEndTime = 0;
    }

    public void PauseInfiniteMoves()
    {
        if (InfiniteMovesPaused || InfiniteMovesPending || Time.Now >= InfiniteMovesEndTime) return;
        InfiniteMovesPaused = true;
        m_infiniteMovesPausedRemaining = (float)(InfiniteMovesEndTime - Time.Now);
    }

    public void ResumeInfiniteMoves()
    {
        if (!InfiniteMovesPaused) return;
        InfiniteMovesPaused = false;
        InfiniteMovesEndTime = Time.Now + m_infiniteMovesPausedRemaining;
    }

    /// <summary>Called on a shot: starts the period, or resumes it.</summary>
    void RunInfiniteMoves()
    {
        if (InfiniteMovesPending)
        {
            InfiniteMovesPending = false;
            InfiniteMovesEndTime = Time.Now + m_infiniteMovesDuration;
        }
        else if (!IsStageTransitionRunning) ResumeInfiniteMoves();
    }
}
