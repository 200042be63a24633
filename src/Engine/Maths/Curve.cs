namespace Engine.Maths;

/// <summary>
/// An animation curve: a smooth line through keys, clamped at its ends. It is immutable and can be shared; to change one, create
/// another from its <see cref="Keys"/>.
/// </summary>
public sealed class Curve
{
    readonly CurveKey[] m_keys;
    readonly Segment[] m_segments;

    /// <summary>The keys may come in any order. Without any the curve is 0 everywhere.</summary>
    public Curve(params ReadOnlySpan<CurveKey> keys)
    {
        m_keys = [.. keys.ToArray().OrderBy(static k => k.Time)];
        m_segments = new Segment[Math.Max(m_keys.Length - 1, 0)];
        for (int i = 0; i < m_segments.Length; i++) m_segments[i] = new Segment(m_keys[i], m_keys[i + 1]);
    }

    public ReadOnlySpan<CurveKey> Keys => m_keys;

    public float StartTime => m_keys.Length > 0 ? m_keys[0].Time : 0;

    public float EndTime => m_keys.Length > 0 ? m_keys[^1].Time : 0;

    /// <summary>Through the points with automatic tangents: each is the mean of the slopes to both neighbours.</summary>
    public static Curve Smooth(params ReadOnlySpan<(float Time, float Value)> points)
    {
        var keys = FlatKeys(points);
        float before = 0;
        for (int i = 0; i < keys.Length; i++)
        {
            float after = i + 1 < keys.Length ? Slope(keys[i], keys[i + 1]) : before;
            if (i == 0) before = after;
            keys[i] = new CurveKey(keys[i].Time, keys[i].Value, (before + after) / 2);
            before = after;
        }

        return new Curve(keys);
    }

    /// <summary>Straight lines from point to point.</summary>
    public static Curve Straight(params ReadOnlySpan<(float Time, float Value)> points)
    {
        var keys = FlatKeys(points);
        for (int i = 1; i < keys.Length; i++)
        {
            float slope = Slope(keys[i - 1], keys[i]);
            keys[i - 1] = keys[i - 1] with { OutTangent = slope };
            keys[i] = keys[i] with { InTangent = slope };
        }

        return new Curve(keys);
    }

    public static Curve Straight(float startTime, float startValue, float endTime, float endValue) =>
        Straight((startTime, startValue), (endTime, endValue));

    /// <summary>Each value holds until the next key.</summary>
    public static Curve Steps(params ReadOnlySpan<(float Time, float Value)> points) =>
        new([.. points.ToArray().Select(static p => new CurveKey(p.Time, p.Value, float.PositiveInfinity))]);

    /// <summary>From one value to the other, slow at both ends.</summary>
    public static Curve EaseInOut(float startTime, float startValue, float endTime, float endValue) =>
        new(new CurveKey(startTime, startValue), new CurveKey(endTime, endValue));

    public static Curve Constant(float value) => new(new CurveKey(0, value));

    public float Evaluate(float time)
    {
        var keys = m_keys;
        if (keys.Length == 0) return 0;
        if (!(time > keys[0].Time)) return keys[0].Value;
        if (time >= keys[^1].Time) return keys[^1].Value;
        int i = 0;
        while (time >= keys[i + 1].Time) i++;
        return m_segments[i].Evaluate(time - keys[i].Time);
    }

    static CurveKey[] FlatKeys(ReadOnlySpan<(float Time, float Value)> points) =>
        [.. points.ToArray().OrderBy(static p => p.Time).Select(static p => new CurveKey(p.Time, p.Value))];

    static float Slope(CurveKey a, CurveKey b) => b.Time > a.Time ? (b.Value - a.Value) / (b.Time - a.Time) : 0;

    /// <summary>The precomputed cubic between two keys.</summary>
    readonly struct Segment
    {
        readonly float m_a, m_b, m_c, m_d;

        public Segment(CurveKey from, CurveKey to)
        {
            m_d = from.Value;
            float length = to.Time - from.Time;
            if (length <= 0 || !float.IsFinite(from.OutTangent) || !float.IsFinite(to.InTangent)) return;
            float slope = (to.Value - from.Value) / length;
            m_c = from.OutTangent;
            m_b = (3 * slope - 2 * from.OutTangent - to.InTangent) / length;
            m_a = (from.OutTangent + to.InTangent - 2 * slope) / (length * length);
        }

        public float Evaluate(float t) => ((m_a * t + m_b) * t + m_c) * t + m_d;
    }
}
