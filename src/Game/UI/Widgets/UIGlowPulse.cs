using System.Numerics;
using Engine.Loop;
using Engine.Maths;
using Engine.UI;

namespace Core.UI;

/// <summary>Pulses a glow's size and opacity.</summary>
public sealed class UIGlowPulse : Component
{
    const float ShortestPeriod = 0.01f;

    /// <summary>Defaults to the graphic on the same object.</summary>
    [Authored] Graphic? m_graphic;

    [Authored] float m_period = 1.2f;

    /// <summary>At the dimmest and at the brightest.</summary>
    [Authored] Vector2 m_alpha = new(0.6f, 1);

    /// <inheritdoc cref="m_alpha"/>
    [Authored] Vector2 m_scale = new(0.95f, 1.08f);

    Vector3 m_restScale;
    Color m_restColor;
    float m_time;

    public override void OnCreate()
    {
        if (m_graphic == null) m_graphic = Get<Graphic>();
        if (m_graphic != null) m_restColor = m_graphic.Color;
        m_restScale = Owner.LocalScale;
    }

    public override void OnEnable()
    {
        m_time = 0;
        Pose();
    }

    public override void OnUpdate()
    {
        m_time = Mathx.Repeat(m_time + Time.UnscaledDelta / MathF.Max(m_period, ShortestPeriod), 1);
        Pose();
    }

    public override void OnDisable()
    {
        if (Owner != null) Owner.LocalScale = m_restScale;
        if (m_graphic != null) m_graphic.Color = m_restColor;
    }

    void Pose()
    {
        float brightness = 0.5f - 0.5f * MathF.Cos(MathF.Tau * m_time);
        Owner.LocalScale = m_restScale * float.Lerp(m_scale.X, m_scale.Y, brightness);
        if (m_graphic != null) m_graphic.Color = m_restColor.WithAlpha(float.Lerp(m_alpha.X, m_alpha.Y, brightness));
    }
}
