using Engine.Animation;
using Engine.Drawing;

namespace Core.LiveOps;

/// <summary>A padlock that rattles and bursts into stars. Its own object stays on, so that the stars outlast the lock.</summary>
public sealed class BreakingLock : Component
{
    [Authored] Animator m_animator = null!;
    [Authored] string m_breakTrigger = "Break", m_idleState = "Idle";

    /// <summary>Plays when its object is switched on.</summary>
    [Authored] ParticleSystem m_particle = null!;

    /// <summary>From the start of the break; negative for before it.</summary>
    [Authored] float m_particleDelay;

    /// <summary>Incremented by <see cref="Show"/>, which cancels stars that were scheduled before.</summary>
    int m_showing;

    [Authored] public float BreakDuration { get; private set; } = 0.6f;

    /// <summary>Shows the lock closed, or hides it; either way without stars.</summary>
    public void Show(bool isLocked)
    {
        m_showing++;
        m_particle.Stop(withChildren: true, clear: true);
        m_particle.Owner.SetActive(false);
        m_animator.Owner.SetActive(isLocked);
        if (!m_animator.Owner.IsActive) return;
        m_animator.ResetTrigger(m_breakTrigger);
        m_animator.Play(m_idleState);
        m_animator.Advance(0);
    }

    /// <summary>Starts the clock of the stars, for a lock that is due to break in that many seconds.</summary>
    /// <returns>How much longer the break must wait for stars that come before it.</returns>
    public float ScheduleParticle(float secondsToBreak)
    {
        float wait = secondsToBreak + m_particleDelay;
        PlayParticleAsync(MathF.Max(wait, 0), m_showing).Forget();
        return MathF.Max(-wait, 0);
    }

    /// <summary>Completes when the lock is gone; the stars fly on.</summary>
    public async Promise BreakAsync()
    {
        int showing = m_showing;
        m_animator.SetTrigger(m_breakTrigger);
        await Promise.Wait(BreakDuration);
        if (this != null && showing == m_showing) m_animator.Owner.SetActive(false);
    }

    async Promise PlayParticleAsync(float wait, int showing)
    {
        await Promise.Wait(wait);
        if (this != null && Owner.IsActive && showing == m_showing) m_particle.Owner.SetActive(true);
    }
}
