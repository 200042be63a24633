using System.Numerics;
using Engine.Animation;
using Engine.Loop;
using Engine.Maths;

namespace Core.UI;

/// <summary>The little clock beside a countdown: its hand makes a quarter turn that ends on each whole second left.</summary>
public sealed class TimerAnimator : Component
{
    const float RotationStep = -90;
    const double Never = double.PositiveInfinity;

    static readonly int s_stepHash = Animator.HashOf("Step");

    [Authored] Animator? m_clockHandAnimator;
    [Authored] SceneObject m_clockHand = null!;
    [Authored] float m_rotationDuration = 0.1f;
    [Authored] EaseSelector m_rotationEase = JTEase.Linear;

    float m_currentRotation;
    TweenHandle m_clockHandTween;

    /// <summary>Real seconds since the start of the program, as are the next two.</summary>
    double m_nextTick = Never;

    double m_lastTick;
    double m_turnEnd = Never;

    bool IsLastTick => m_nextTick > m_lastTick - 0.5;

    /// <summary>Starts again from angle 0.</summary>
    /// <returns>Seconds until the countdown's next whole second.</returns>
    public float Initialize(long remainingTimeMs)
    {
        Stop();
        m_currentRotation = 0;
        m_clockHand.LocalRotation = Quaternion.Identity;
        float fraction = remainingTimeMs % 1000 * 0.001f;
        m_nextTick = Time.SinceStart + fraction;
        m_lastTick = m_nextTick + remainingTimeMs / 1000;
        if (fraction <= m_rotationDuration) Tick(Time.SinceStart);
        return fraction;
    }

    /// <inheritdoc cref="Initialize(long)"/>
    public float Initialize(float remainingTimeSeconds)
    {
        Initialize((long)TimeUtility.SecToMs(remainingTimeSeconds));
        return remainingTimeSeconds % 1;
    }

    public override void OnUpdate()
    {
        double now = Time.SinceStart;
        if (now >= m_turnEnd) EndTurn();

        // Ticks that were missed, as during a pause, are skipped rather than made up for.
        while (m_nextTick < now && !IsLastTick) m_nextTick++;
        if (now >= m_nextTick - m_rotationDuration) Tick(now);
    }

    public override void OnDisable() => Stop();

    void Tick(double now)
    {
        m_nextTick = IsLastTick ? Never : m_nextTick + 1;
        m_turnEnd = now + m_rotationDuration;
        m_currentRotation = (m_currentRotation + RotationStep) % 360;
        m_clockHandTween.Kill();
        m_clockHandTween = m_clockHand.JTLocalRotate(Angles.FromEuler(0, 0, m_currentRotation), m_rotationDuration, m_rotationEase);
    }

    void EndTurn()
    {
        m_turnEnd = Never;
        if (m_clockHandAnimator != null) m_clockHandAnimator.SetTrigger(s_stepHash);
    }

    void Stop()
    {
        m_clockHandTween.Kill();
        m_nextTick = m_turnEnd = Never;
    }
}
