using Engine.Maths;

namespace Foundation.ParticleEffects;

/// <summary>A curve as a table of samples from time 0 to 1.</summary>
public readonly struct AnimationCurveBlittable
{
    public const int SampleCount = 33;

    readonly float[]? m_samples;

    public AnimationCurveBlittable(Curve curve)
    {
        m_samples = new float[SampleCount];
        for (int i = 0; i < SampleCount; i++) m_samples[i] = curve.Evaluate(i / (SampleCount - 1f));
    }

    public static AnimationCurveBlittable Empty => default;

    public bool IsCreated => m_samples != null;

    public float Evaluate(float time)
    {
        if (m_samples == null) return 0;
        var (index, share) = Locate(time);
        return m_samples[index] * (1 - share) + m_samples[index + 1] * share;
    }

    /// <summary>The sample before a time, which is never the last, and the share of the way to the next.</summary>
    internal static (int Index, float Share) Locate(float time)
    {
        float place = Math.Clamp(time, 0, 1) * (SampleCount - 1);
        int index = Math.Min((int)place, SampleCount - 2);
        return (index, place - index);
    }
}
