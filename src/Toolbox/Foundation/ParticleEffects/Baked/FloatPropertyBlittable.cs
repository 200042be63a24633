using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>A <see cref="MinMaxCurve"/> whose curves are tables.</summary>
public readonly struct FloatPropertyBlittable
{
    readonly MinMaxMode m_mode;
    readonly float m_constantMin, m_constantMax, m_curveMultiplier;
    readonly AnimationCurveBlittable m_curveMin, m_curveMax;

    /// <param name="value">Null always gives 0.</param>
    public FloatPropertyBlittable(MinMaxCurve? value)
    {
        if (value == null) return;
        (m_mode, m_constantMin, m_constantMax) = (value.Mode, value.ConstantMin, value.ConstantMax);
        m_curveMultiplier = value.Multiplier;
        if (m_mode is MinMaxMode.Curve or MinMaxMode.TwoCurves) m_curveMax = new AnimationCurveBlittable(value.CurveMax);
        if (m_mode is MinMaxMode.TwoCurves) m_curveMin = new AnimationCurveBlittable(value.CurveMin);
    }

    /// <param name="lerpFactor">0 gives the lower bound, 1 the upper one.</param>
    public float Evaluate(float time, float lerpFactor) => m_mode switch
    {
        MinMaxMode.Constant => m_constantMax,
        MinMaxMode.Curve => m_curveMultiplier * m_curveMax.Evaluate(time),
        MinMaxMode.TwoConstants => float.Lerp(m_constantMin, m_constantMax, lerpFactor),
        _ => m_curveMultiplier * float.Lerp(m_curveMin.Evaluate(time), m_curveMax.Evaluate(time), lerpFactor),
    };
}
