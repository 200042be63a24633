using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.Physics;

namespace Core.Gameplay;

/// <summary>A rod with one or two heads that swings to and fro and knocks aside whatever it meets.</summary>
public partial class Hammer : Entity
{
    const int SampleCount = 64;

    /// <summary>The swing over one cycle, in turns.</summary>
    [Authored] Curve m_rotationCurve = new(new CurveKey(0, 1 / 6f), new CurveKey(0.5f, -1 / 6f), new CurveKey(1, 1 / 6f));

    /// <summary>Seconds per swing cycle; at 0 the hammer stands still.</summary>
    [Authored] float m_cycleDuration = 3.5f;

    /// <summary>The share of the cycle that has passed when the level begins.</summary>
    [Authored] float m_startPhase;

    [Authored] Rigidbody? m_rb;

    /// <summary>The curve as it is played. A level can bring its own.</summary>
    float[] m_samples = [];

    Quaternion m_baseRotation;
    Vector3 m_axis;
    float m_phase;

    public override void OnStart()
    {
        ApplyScales();
        if (m_samples.Length == 0) m_samples = BakeSamples();
        if (m_rb == null) return;
        m_baseRotation = m_rb.Rotation;
        m_axis = Vector3.Transform(Vector3.UnitZ, m_baseRotation);
        m_phase = Math.Clamp(m_startPhase, 0, 1);
        m_rb.Rotation = SwungRotation();
    }

    public override void OnPhysicsStep()
    {
        if (m_rb == null || m_cycleDuration <= 0 || Physics.IsSteppedByScript || Level.IsHeld(Owner)) return;
        m_phase += Time.PhysicsStep / m_cycleDuration;
        m_phase -= MathF.Floor(m_phase);
        m_rb.TurnTo(SwungRotation());
    }

    /// <summary>The swing's angle at a phase of the cycle, in degrees.</summary>
    public float Angle(float phase)
    {
        float place = Math.Clamp(phase, 0, 1) * (m_samples.Length - 1);
        int i = Math.Min((int)place, m_samples.Length - 1), next = Math.Min(i + 1, m_samples.Length - 1);
        return float.Lerp(m_samples[i], m_samples[next], place - i) * 360;
    }

    Quaternion SwungRotation() => Quaternion.CreateFromAxisAngle(m_axis, Angle(m_phase) * Angles.ToRadians) * m_baseRotation;

    float[] BakeSamples()
    {
        var samples = new float[SampleCount];
        for (int i = 0; i < SampleCount; i++) samples[i] = m_rotationCurve.Evaluate(i / (SampleCount - 1f));
        return samples;
    }
}
