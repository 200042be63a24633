using Engine.Maths;
using Engine.UI;

namespace Foundation.TextAnimations;

/// <summary>The arc on which a text stands: a part of the preset's curve, as wide as the text.</summary>
sealed class TextArc
{
    const int Segments = 32;

    /// <summary>How far to both sides the slope is measured.</summary>
    const float SlopeReach = 0.001f;

    /// <summary>The arc length at evenly spaced positions of the text.</summary>
    readonly float[] m_ways = new float[Segments + 1];

    TextAnimationPreset m_preset = null!;
    float m_left;
    float m_length;
    float m_start;
    float m_share;

    /// <summary>Fits the arc to a text. Returns false if that shows no letter.</summary>
    public bool TryFit(ReadOnlySpan<TextCharacter> characters, TextAnimationPreset preset)
    {
        float left = float.MaxValue, right = float.MinValue;
        foreach (ref readonly var character in characters)
        {
            if (!character.IsVisible) continue;
            left = MathF.Min(left, character.Area.Min.X);
            right = MathF.Max(right, character.Area.Max.X);
        }

        if (left > right) return false;
        m_preset = preset;
        m_left = left;
        m_length = right - left < 0.001f ? 1_000_000 : right - left;
        m_share = preset.ArcReferenceWidth > 0 ? m_length / preset.ArcReferenceWidth : 1;
        m_start = 0.5f - m_share / 2;
        if (preset.SpaceAlongArc) MeasureWays();
        return true;
    }

    /// <summary>Where a letter stands on the preset's curves over the text.</summary>
    /// <param name="shift">How far it must move to keep its distance to the others along the arc.</param>
    public float PlaceOf(in TextCharacter character, out float shift)
    {
        shift = 0;
        float place = Math.Clamp((character.Area.Center.X - m_left) / m_length, 0, 1);
        if (m_preset.SpaceAlongArc)
        {
            float spaced = PlaceAfter(place * m_ways[Segments]);
            shift = (spaced - place) * m_length;
            place = spaced;
        }

        return m_start + place * m_share;
    }

    /// <summary>Degrees.</summary>
    public float SlopeAt(float place)
    {
        float high = MathF.Min(place + SlopeReach, 1), low = MathF.Max(place - SlopeReach, 0);
        if (high <= low) return 0;
        float rise = (m_preset.PositionYOverText.Evaluate(high) - m_preset.PositionYOverText.Evaluate(low)) / (high - low);
        return MathF.Atan2(rise, m_length / m_share) * Angles.ToDegrees;
    }

    void MeasureWays()
    {
        const float Step = 1f / Segments;
        float before = m_preset.PositionYOverText.Evaluate(m_start);
        for (int i = 1; i <= Segments; i++)
        {
            float height = m_preset.PositionYOverText.Evaluate(m_start + i * Step * m_share);
            m_ways[i] = m_ways[i - 1] + MathF.Sqrt(MathF.Pow(m_length * Step, 2) + MathF.Pow(height - before, 2));
            before = height;
        }
    }

    /// <summary>The share of the text's width at which the arc has that length.</summary>
    float PlaceAfter(float way)
    {
        int i = 0;
        while (i < Segments - 1 && way > m_ways[i + 1]) i++;
        return (i + Math.Clamp((way - m_ways[i]) / (m_ways[i + 1] - m_ways[i]), 0, 1)) / Segments;
    }
}
