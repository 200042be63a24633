using System.Numerics;
using Engine.Loop;

namespace Core.LiveOps.Traps;

/// <summary>The prompt to tap: it grows once, then pulses.</summary>
public sealed class TroubleTrapTapPulse : Component
{
    const float PopDuration = 0.25f, PopStrength = 1.7f, PulseAmplitude = 0.06f, PulsePeriod = 0.8f;

    [Authored] float m_restScale = 10;

    SceneObject m_target = null!;
    float m_time;

    public override void OnCreate() => m_target = Owner.Find("ScaleParent") is var child && child != null ? child : Owner;

    public override void OnEnable()
    {
        m_time = 0;
        OnUpdate();
    }

    public override void OnUpdate()
    {
        m_time += Time.UnscaledDelta;
        float x = m_time / PopDuration - 1;
        float swell = x < 0 ? PopStrength * x * x * (x + 1)
            : PulseAmplitude * MathF.Sin((m_time - PopDuration) * MathF.Tau / PulsePeriod);
        m_target.LocalScale = new Vector3(m_restScale * (1 + swell));
    }

    public override void OnDisable()
    {
        if (m_target != null) m_target.LocalScale = Vector3.Zero;
    }
}
