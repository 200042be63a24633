using Engine.Loop;

namespace Core.Gameplay;

/// <summary>
/// Endless Balls: a period of free shots. It begins with the next shot, and pauses during stage changes and while the player can't
/// shoot because of a screen or another window.
/// </summary>
public sealed class InfiniteMoves
{
    float m_duration;
    float m_pausedRemaining;

    /// <summary>Granted, and waiting for the next shot.</summary>
    public bool IsPending { get; private set; }

    public bool IsPaused { get; private set; }

    /// <summary>In game time; 0 if no period has started.</summary>
    public double EndTime { get; private set; }

    public bool IsActive => IsPending || IsPaused || Time.Now < EndTime;

    /// <summary>The share of the time that is left.</summary>
    public float Remaining01
    {
        get
        {
            if (IsPending) return 1;
            if (m_duration <= 0) return 0;
            double left = IsPaused ? m_pausedRemaining : EndTime - Time.Now;
            return (float)Math.Clamp(left / m_duration, 0, 1);
        }
    }

    public void Grant(float seconds)
    {
        Clear();
        IsPending = true;
        m_duration = seconds;
    }

    public void Clear()
    {
        IsPaused = IsPending = false;
        EndTime = 0;
    }

    public void Pause()
    {
        if (IsPaused || IsPending || Time.Now >= EndTime) return;
        IsPaused = true;
        m_pausedRemaining = (float)(EndTime - Time.Now);
    }

    public void Resume()
    {
        if (!IsPaused) return;
        IsPaused = false;
        EndTime = Time.Now + m_pausedRemaining;
    }

    /// <summary>Called on a shot: starts the period, or resumes it.</summary>
    public void OnShot()
    {
        if (IsPending)
        {
            IsPending = false;
            EndTime = Time.Now + m_duration;
        }
        else Resume();
    }
}
