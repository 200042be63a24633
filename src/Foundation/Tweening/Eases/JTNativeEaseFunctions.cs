using Engine.Maths;

namespace Foundation.Tweening;

/// <summary>
/// The eases as lookup tables, so that all cost the same. Tables are never changed or removed, so other threads may read them
/// while new ones are added.
/// </summary>
public static class JTNativeEaseFunctions
{
    public const int DEFAULT_SAMPLE_COUNT = 256;

    static readonly int s_firstCustomEase = EaseImplementations.All.Length;

    /// <summary>By the ease's number. A custom ease takes two places: itself, and the same backwards.</summary>
    static float[][] s_tables = CreateBuiltInTables();

    /// <summary>The tables as they are now, for a motion that reads many.</summary>
    internal static float[][] Tables => s_tables;

    /// <summary>The progress at a time from 0 to 1; other times count as the nearer end.</summary>
    public static float Evaluate(JTEase ease, float t) => Sample(s_tables[(int)ease], Math.Clamp(t, 0, 1));

    /// <summary>The ease that plays the same motion backwards.</summary>
    public static JTEase GetReversedEase(JTEase ease)
    {
        int custom = (int)ease - s_firstCustomEase;
        if (custom < 0) return EaseImplementations.All[(int)ease].Reverse;
        return custom % 2 == 0 ? ease + 1 : ease - 1;
    }

    public static CustomEaseHandle GenerateCustomEase(Curve curve, int sampleCount = DEFAULT_SAMPLE_COUNT) =>
        GenerateCustomEase(curve.Evaluate, sampleCount);

    /// <param name="formula">From 0 to 1; it runs only now.</param>
    public static CustomEaseHandle GenerateCustomEase(Func<float, float> formula, int sampleCount = DEFAULT_SAMPLE_COUNT)
    {
        var forward = CreateTable(formula, sampleCount);
        int bad = Array.FindIndex(forward, static sample => !float.IsFinite(sample));
        if (bad >= 0)
        {
            Log.Exception(new NotFiniteNumberException(FormattableString.Invariant(
                $"NanOrInfinity in curve sample generation ({bad}, {bad / (sampleCount - 1f)}, {forward[bad]})")));
        }

        // The way back runs from the end value to the start, so its progress is upside down, too.
        s_tables = [.. s_tables, forward, CreateTable(t => 1 - formula(1 - t), sampleCount)];
        return new CustomEaseHandle(s_tables.Length - 2);
    }

    public static void ValidateEase(JTEase ease)
    {
        if (ease < 0) throw new ArgumentOutOfRangeException(nameof(ease), "Ease value cannot be negative.");
        if ((int)ease >= s_tables.Length)
        {
            throw new ArgumentOutOfRangeException(
                nameof(ease), $"Ease value {ease} is out of range. Valid range is 0 to {s_tables.Length - 1}.");
        }
    }

    /// <summary>A straight line between the two samples around the time, which must lie from 0 to 1.</summary>
    internal static float Sample(float[] table, float t)
    {
        float place = t * (table.Length - 1);
        int i = (int)place;
        return i + 1 < table.Length ? table[i] + (table[i + 1] - table[i]) * (place - i) : table[^1];
    }

    static float[][] CreateBuiltInTables()
    {
        var tables = EaseImplementations.All.Select(static ease => CreateTable(ease.Formula, DEFAULT_SAMPLE_COUNT)).ToArray();
        tables[(int)JTEase.Linear] = [0, 1]; // exact everywhere
        return tables;
    }

    static float[] CreateTable(Func<float, float> formula, int sampleCount)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(sampleCount, 2);
        var table = new float[sampleCount];
        for (int i = 0; i < sampleCount; i++) table[i] = formula(i / (sampleCount - 1f));
        return table;
    }
}
