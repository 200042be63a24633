using Engine.Animation;

namespace Core.LiveOps.PushTheTempo;

/// <summary>
/// The character in the hub of the spin board. The board says when it should spin; its clips call the checks at the poses
/// from which it can start and stop.
/// </summary>
public sealed class PushTheTempoCharacterAnimController : Component
{
    static readonly int s_spin = Animator.HashOf("Spin"), s_spinOver = Animator.HashOf("SpinOver");

    [Authored] Animator m_animator = null!;
    [Authored] List<SceneObject> m_particleObjects = [];

    bool m_shouldStartSpin, m_isSpinning;

    public override void OnEnable() => Rest();

    public override void OnStart() => m_animator.KeepsStateOnDisable = false;

    public override void OnDisable() => Rest();

    public void SetForSpinStart() => SetParticlesActive(m_shouldStartSpin = true);

    public void SetForSpinEnd() => SetParticlesActive(m_shouldStartSpin = false);

    [Callable]
    public void CheckSpinStart()
    {
        if (m_isSpinning || !m_shouldStartSpin) return;
        m_isSpinning = true;
        m_animator.SetTrigger(s_spin);
    }

    [Callable]
    public void CheckSpinEnd()
    {
        if (!m_isSpinning || m_shouldStartSpin) return;
        m_isSpinning = false;
        m_animator.SetTrigger(s_spinOver);
    }

    public void SetParticlesActive(bool active)
    {
        foreach (var particles in m_particleObjects) particles.SetActiveIfPresent(active);
    }

    void Rest()
    {
        m_isSpinning = false;
        SetForSpinEnd();
        if (m_animator == null) return;
        m_animator.ResetTrigger(s_spin);
        m_animator.ResetTrigger(s_spinOver);
    }
}
