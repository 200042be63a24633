using System.Globalization;
using System.Text.Json;
using Engine.Input;

namespace Foundation;

/// <summary>Reports the frame rate distribution in one context, such as a level.</summary>
public sealed class AppPerformanceAnalyticsEvent : AnalyticsEvent
{
    const int Slow = 30;
    const int BelowSmooth = 45;

    static readonly (string Key, float Fraction)[] s_percentiles =
    [
        ("fps_98p", 0.98f), ("fps_95p", 0.95f), ("fps_75p", 0.75f), ("fps_50p", 0.5f),
        ("fps_25p", 0.25f), ("fps_05p", 0.05f), ("fps_02p", 0.02f),
    ];

    readonly string m_context;
    readonly ushort[] m_sorted;

    /// <param name="fpsValues">Frames a second, one for each frame. Copied.</param>
    public AppPerformanceAnalyticsEvent(string context, ReadOnlySpan<ushort> fpsValues)
    {
        m_context = context;
        m_sorted = fpsValues.ToArray();
        Array.Sort(m_sorted);
    }

    public override string event_name => "app_performance";

    public override bool SendToThirdParty => false;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        AddParameter(new("resolution", MetaWrite ? "1920x1080@60Hz" : Resolution()));
        base.WriteParametersTo(writer);
        writer.WriteKeyValue("context", m_context);
        writer.WriteKeyValue("sample_count", m_sorted.Length);
        if (m_sorted.Length > 0) WriteStatistics(writer);
    }

    static string Resolution() =>
        string.Create(CultureInfo.InvariantCulture, $"{Screen.Width}x{Screen.Height}@{Screen.RefreshRate:F2}Hz");

    void WriteStatistics(Utf8JsonWriter writer)
    {
        int slow = 0, belowSmooth = 0;
        double seconds = 0, sum = 0, sumOfSquares = 0;
        foreach (ushort fps in m_sorted)
        {
            if (fps < Slow) slow++;
            if (fps < BelowSmooth) belowSmooth++;
            seconds += 1.0 / Math.Max(fps, (ushort)1);
            sum += fps;
            sumOfSquares += (double)fps * fps;
        }

        int count = m_sorted.Length;
        double average = sum / count;
        writer.WriteKeyValue("fps_min", m_sorted[0]);
        writer.WriteKeyValue("fps_max", m_sorted[^1]);
        foreach (var (key, fraction) in s_percentiles)
            writer.WriteKeyValue(key, m_sorted[(int)MathF.Round((count - 1) * fraction)]);
        writer.WriteKeyValue("fps_avg", average);
        writer.WriteKeyValue("fps_std", Math.Sqrt(Math.Max(0, sumOfSquares / count - average * average)));
        writer.WriteKeyValue("fps_below_30_pct", slow * 100.0 / count);
        writer.WriteKeyValue("fps_below_45_pct", belowSmooth * 100.0 / count);
        writer.WriteKeyValue("duration_ms", (long)Math.Round(seconds * 1000));
    }
}
