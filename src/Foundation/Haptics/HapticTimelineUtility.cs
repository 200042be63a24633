using System.Text;
using System.Text.Json;
using Engine.Maths;

namespace Foundation.Haptics;

/// <summary>Turns timelines into what devices play.</summary>
static class HapticTimelineUtility
{
    /// <summary>Everything is felt a little weaker than authored.</summary>
    const float GlobalStrengthMultiplier = 0.8f;

    /// <summary>A value so close to the one that holds without a curve makes none.</summary>
    const float CurveTolerance = 0.01f;

    /// <summary>The format's limit of points per curve.</summary>
    const int MaxCurvePoints = 16;

    /// <summary>Milliseconds from sample to sample.</summary>
    const int AndroidMinDurationMs = 5;

    /// <summary>Seconds that a motor runs for a tap.</summary>
    const float AndroidTransientDuration = 0.02f;

    /// <summary>Amplitudes that differ by no more feel alike.</summary>
    const int AndroidAmplitudeThreshold = 5;

    /// <summary>Weaker ends are left out.</summary>
    const int AndroidMinAmplitude = 5;

    static readonly JsonWriterOptions s_layout = new() { Indented = true, IndentSize = 4 };

    /// <summary>The same events with each series written out as taps.</summary>
    public static List<HapticEvent> ExpandTransientSeries(List<HapticEvent> events)
    {
        if (!events.Exists(static e => e.IsTransientSeries)) return events;
        var expanded = new List<HapticEvent>(2 * events.Count);
        foreach (var e in events)
        {
            if (e.IsTransientSeries) AddTaps(e, expanded);
            else expanded.Add(e);
        }

        return expanded;
    }

    static void AddTaps(HapticEvent series, List<HapticEvent> into)
    {
        int last = Math.Max(series.Count, 2) - 1;
        for (int i = 0; i <= last; i++)
        {
            float share = (float)i / last;
            float intensity = series.Intensity, sharpness = series.Sharpness;
            if (series.IntensityCurve is { Keys.Length: > 1 } factor) intensity *= factor.Evaluate(share);
            if (series.SharpnessCurve is { Keys.Length: > 1 } offset) sharpness += offset.Evaluate(share);
            into.Add(new HapticEvent
            {
                Time = series.Time + Math.Max(series.Duration, 0) * share,
                Intensity = Math.Clamp(intensity, 0, 1),
                Sharpness = Math.Clamp(sharpness, 0, 1),
            });
        }
    }

    // The documents of haptic engines: JSON, with an entry for each event and each curve.

    public static string ToAHAP(HapticTimeline timeline, in HapticPlacement placement)
    {
        using var stream = new MemoryStream(2048);
        using (var writer = new Utf8JsonWriter(stream, s_layout))
        {
            writer.WriteStartObject();
            writer.WriteString("Version", "1.0");
            writer.WriteStartArray("Pattern");
            foreach (var e in ExpandTransientSeries(timeline.Events))
            {
                if (!e.IsSubTimeline) WriteEvent(writer, e, placement);
            }

            if (timeline.UseCurve)
            {
                WriteCurve(writer, "HapticIntensityControl", timeline.IntensityCurve, placement, 1, 0, 1);
                WriteCurve(writer, "HapticSharpnessControl", timeline.SharpnessCurve, placement, 0, -1, 1);
            }

            writer.WriteEndArray();
            writer.WriteEndObject();
        }

        return Encoding.UTF8.GetString(stream.GetBuffer().AsSpan(0, (int)stream.Length));
    }

    static void WriteEvent(Utf8JsonWriter writer, HapticEvent e, in HapticPlacement placement)
    {
        float time = e.Time * placement.TimeScale;
        float intensity = Math.Clamp(e.Intensity * placement.FactorAt(time), 0, 1);
        writer.WriteStartObject();
        writer.WriteStartObject("Event");
        writer.WriteNumber("Time", placement.Start + time);
        writer.WriteString("EventType", e.IsContinuous ? "HapticContinuous" : "HapticTransient");
        if (e.IsContinuous) writer.WriteNumber("EventDuration", e.Duration * placement.TimeScale);
        writer.WriteStartArray("EventParameters");
        WriteParameter(writer, "HapticIntensity", intensity * GlobalStrengthMultiplier);
        WriteParameter(writer, "HapticSharpness", e.Sharpness);
        writer.WriteEndArray();
        writer.WriteEndObject();
        writer.WriteEndObject();
    }

    static void WriteParameter(Utf8JsonWriter writer, string id, float value)
    {
        writer.WriteStartObject();
        writer.WriteString("ParameterID", id);
        // Products such as 0.9 times 0.8 aren't worth their last digits.
        writer.WriteNumber("ParameterValue", MathF.Round(value, 4));
        writer.WriteEndObject();
    }

    static void WriteCurve(
        Utf8JsonWriter writer, string parameterId, Curve curve, in HapticPlacement placement,
        float defaultValue, float min, float max)
    {
        var keys = curve.Keys;
        if (keys.Length < 2) return;
        if (keys.Length == 2 && IsDefault(keys[0]) && IsDefault(keys[1])) return;
        if (keys.Length > MaxCurvePoints)
        {
            Log.Error("HapticTimelineUtility.WriteCurve: More curve samples than 16 are not supported "
                + $"({keys.Length}). Curve: {parameterId}");
        }

        writer.WriteStartObject();
        writer.WriteStartObject("ParameterCurve");
        writer.WriteString("ParameterID", parameterId);
        writer.WriteNumber("Time", placement.Start);
        writer.WriteStartArray("ParameterCurveControlPoints");
        foreach (var key in keys)
        {
            float time = Math.Max(key.Time, 0);
            writer.WriteStartObject();
            writer.WriteNumber("Time", time * placement.TimeScale);
            writer.WriteNumber("ParameterValue", Math.Clamp(curve.Evaluate(time), min, max));
            writer.WriteEndObject();
        }

        writer.WriteEndArray();
        writer.WriteEndObject();
        writer.WriteEndObject();

        bool IsDefault(CurveKey key) => MathF.Abs(key.Value - defaultValue) <= CurveTolerance;
    }

    // The waveforms of motors: the whole timeline is sampled, and samples that feel alike become one segment.

    public static HapticAndroidWaveform ToWaveform(HapticTimeline timeline, in HapticPlacement placement)
    {
        if (timeline.Events.Count == 0) return new HapticAndroidWaveform([], []);
        var events = ExpandTransientSeries(timeline.Events);
        float start = float.MaxValue, end = float.MinValue;
        foreach (var e in events)
        {
            start = Math.Min(start, e.Time * placement.TimeScale);
            end = Math.Max(end, e.Time * placement.TimeScale + AndroidLength(e, placement.TimeScale));
        }

        var timings = new List<long>();
        var amplitudes = new List<int>();
        int first = ToMs(start), lead = first + (placement.Start > 0.001f ? ToMs(placement.Start) : 0);
        if (lead > 0)
        {
            timings.Add(lead);
            amplitudes.Add(0);
        }

        int silent = timings.Count;
        for (int ms = first; ms < ToMs(end); ms += AndroidMinDurationMs)
        {
            int amplitude = GetAndroidInstantaneousAmplitude(events, timeline, ms, placement);
            if (timings.Count > silent && Math.Abs(amplitude - amplitudes[^1]) <= AndroidAmplitudeThreshold)
            {
                timings[^1] += AndroidMinDurationMs;
                continue;
            }

            timings.Add(AndroidMinDurationMs);
            amplitudes.Add(amplitude);
        }

        while (timings.Count > 2 && amplitudes[^1] < AndroidMinAmplitude)
        {
            timings.RemoveAt(timings.Count - 1);
            amplitudes.RemoveAt(amplitudes.Count - 1);
        }

        return new HapticAndroidWaveform([.. timings], [.. amplitudes]);
    }

    static int GetAndroidInstantaneousAmplitude(
        List<HapticEvent> events, HapticTimeline timeline, int ms, in HapticPlacement placement)
    {
        float now = ms / 1000f;
        float sum = 0;
        foreach (var e in events)
        {
            float begin = e.Time * placement.TimeScale;
            if (!e.IsSubTimeline && begin <= now && now < begin + AndroidLength(e, placement.TimeScale)) sum += e.Intensity;
        }

        if (timeline is { UseCurve: true, IntensityCurve.Keys.Length: > 1 })
            sum *= timeline.IntensityCurve.Evaluate(now / placement.TimeScale);
        float intensity = Math.Clamp(sum * placement.FactorAt(now) * GlobalStrengthMultiplier, 0, 1);
        return IOSIntensityToAndroidAmplitude(intensity, timeline.RenderSettings);
    }

    /// <summary>The thousandth keeps full strength from being rounded down.</summary>
    public static int IOSIntensityToAndroidAmplitude(float intensity, HapticRenderSettings settings) =>
        (int)(0.001f + MathF.Pow(intensity, settings.AndroidIntensityExponent) * 255);

    static float AndroidLength(HapticEvent e, float timeScale) =>
        e.IsContinuous ? e.Duration * timeScale : AndroidTransientDuration;

    static int ToMs(float seconds) => (int)MathF.Round(seconds * 1000, MidpointRounding.AwayFromZero);
}

/// <summary>What a vibration motor is told to do, segment by segment.</summary>
/// <param name="Timings">The length of each segment in milliseconds.</param>
/// <param name="Amplitudes">The strength of each, from 0 to 255.</param>
public sealed record HapticAndroidWaveform(long[] Timings, int[] Amplitudes);

/// <summary>The placement of a timeline when it is rendered: on its own, or nested in another one.</summary>
readonly record struct HapticPlacement(float TimeScale)
{
    /// <summary>Seconds until the timeline begins.</summary>
    public float Start { get; init; }

    public float Intensity { get; init; } = 1;

    /// <summary>The intensity curve of the timeline round this one.</summary>
    public Curve? ParentCurve { get; init; }

    public float ParentTimeScale { get; init; } = 1;

    /// <summary>The intensity factor of this placement at the given seconds after its start.</summary>
    public float FactorAt(float seconds) => ParentCurve is { Keys.Length: > 1 }
        ? Intensity * ParentCurve.Evaluate((Start + seconds) / ParentTimeScale)
        : Intensity;
}
