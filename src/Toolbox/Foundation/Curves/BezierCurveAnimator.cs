/*
 * Turns the time of each frame into a share of the curve's length and puts the owner at that place
 * in world space. Animate measures the length and resets the state, OnUpdate advances it, and
 * MoveTo applies the loop mode, which may wrap the time, turn the direction round or end the
 * playing.
 */
using Engine.Loop;

namespace Foundation.Curves;

/// <summary>Moves its object along a curve at constant speed.</summary>
public sealed class BezierCurveAnimator : Component
{
    [Authored] bool m_playOnAwake = true;

    /// <summary>The share of the way at which it begins.</summary>
    [Authored] float m_startOffset;

    [Authored] MovementMethod m_movementMethod;
    [Authored] float m_speedOrDuration = 1;

    float m_currentTime;
    float m_totalLength;
    bool m_isReversing;

    [Authored] public BezierCurve Curve { get; set; } = null!;

    [Authored] public LoopMode LoopMode { get; set; }

    public bool IsPlaying { get; private set; }

    public override void OnEnable()
    {
        if (m_playOnAwake) Animate();
    }

    /// <summary>Begins anew.</summary>
    [Callable]
    public void Animate()
    {
        m_totalLength = BezierUtility.GetCurveLength(Curve);
        m_currentTime = m_startOffset;
        (IsPlaying, m_isReversing) = (true, false);
    }

    [Callable]
    public void Stop() => IsPlaying = false;

    /// <summary>Stops at a share of the way.</summary>
    public void SetTime(float time)
    {
        MoveTo(time);
        IsPlaying = false;
    }

    public override void OnUpdate()
    {
        if (!IsPlaying) return;
        // At speed 2 on a length of 10, a second adds 2 / 10 = 0.2 of the way; a duration of 5
        // gives the same 1 / 5.
        float step = Time.Delta
            * (m_movementMethod == MovementMethod.Speed ? m_speedOrDuration / m_totalLength : 1 / m_speedOrDuration);
        MoveTo(m_currentTime + (m_isReversing ? -step : step));
    }

    void MoveTo(float time)
    {
        // Only the end ahead counts, so a ping-pong that has turned at 1 doesn't turn again on its
        // way back.
        bool isAtEnd = m_isReversing ? time <= 0 : time >= 1;
        if (LoopMode == LoopMode.LoopContinuous) time -= MathF.Floor(time);
        else if (isAtEnd && LoopMode == LoopMode.PingPong) m_isReversing = !m_isReversing;
        else if (isAtEnd) IsPlaying = false;

        m_currentTime = Math.Clamp(time, 0, 1);
        Owner.Position = Curve.Owner.ToWorld(BezierUtility.Evaluate(Curve, m_currentTime));
    }
}
