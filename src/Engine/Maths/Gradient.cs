namespace Engine.Maths;

/// <summary>Colours over a time from 0 to 1, interpolated linearly between keys. It is immutable and can be shared.</summary>
public sealed class Gradient
{
    readonly GradientKey[] m_keys;

    /// <summary>The keys may come in any order. Without any the gradient is white.</summary>
    public Gradient(params ReadOnlySpan<GradientKey> keys) => m_keys = [.. keys.ToArray().OrderBy(static k => k.Time)];

    public Gradient(Color from, Color to) : this(new GradientKey(0, from), new GradientKey(1, to)) { }

    public ReadOnlySpan<GradientKey> Keys => m_keys;

    public Color Evaluate(float time)
    {
        var keys = m_keys;
        if (keys.Length == 0) return Color.White;
        if (!(time > keys[0].Time)) return keys[0].Color;
        if (time >= keys[^1].Time) return keys[^1].Color;
        int i = 0;
        while (time >= keys[i + 1].Time) i++;
        return Color.Lerp(keys[i].Color, keys[i + 1].Color, (time - keys[i].Time) / (keys[i + 1].Time - keys[i].Time));
    }
}

/// <summary>A colour at a time from 0 to 1.</summary>
public readonly record struct GradientKey(float Time, Color Color);
