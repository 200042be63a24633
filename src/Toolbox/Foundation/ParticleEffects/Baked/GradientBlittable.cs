using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>A gradient as a table of samples from time 0 to 1.</summary>
public readonly struct GradientBlittable
{
    const int SampleCount = AnimationCurveBlittable.SampleCount;

    readonly Color[]? m_samples;

    public GradientBlittable(Gradient gradient)
    {
        m_samples = new Color[SampleCount];
        for (int i = 0; i < SampleCount; i++) m_samples[i] = gradient.Evaluate(i / (SampleCount - 1f));
    }

    public static GradientBlittable Empty => default;

    public bool IsCreated => m_samples != null;

    public Color Evaluate(float time)
    {
        if (m_samples == null) return Color.Clear;
        var (index, share) = AnimationCurveBlittable.Locate(time);
        return Color.Lerp(m_samples[index], m_samples[index + 1], share);
    }
}
