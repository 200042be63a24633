using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>A <see cref="MinMaxGradient"/> whose gradients are tables.</summary>
public readonly struct ColorPropertyBlittable
{
    readonly MinMaxGradientMode m_mode;
    readonly Color m_constantMin, m_constantMax;
    readonly GradientBlittable m_gradientMin, m_gradientMax;

    public ColorPropertyBlittable(MinMaxGradient value)
    {
        (m_mode, m_constantMin, m_constantMax) = (value.Mode, value.ColorMin, value.ColorMax);
        if (m_mode is MinMaxGradientMode.Color or MinMaxGradientMode.TwoColors) return;
        m_gradientMax = new GradientBlittable(value.GradientMax);
        if (m_mode == MinMaxGradientMode.TwoGradients) m_gradientMin = new GradientBlittable(value.GradientMin);
    }

    /// <param name="lerpFactor">0 gives the first colour, 1 the second.</param>
    public Color Evaluate(float time, float lerpFactor) => m_mode switch
    {
        MinMaxGradientMode.Color => m_constantMax,
        MinMaxGradientMode.Gradient => m_gradientMax.Evaluate(time),
        MinMaxGradientMode.TwoColors => Color.Lerp(m_constantMin, m_constantMax, lerpFactor),
        MinMaxGradientMode.RandomColor => m_gradientMax.Evaluate(lerpFactor),
        _ => Color.Lerp(m_gradientMin.Evaluate(time), m_gradientMax.Evaluate(time), lerpFactor),
    };
}
