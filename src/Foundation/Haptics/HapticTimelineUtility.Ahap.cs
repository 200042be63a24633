/*
 * Writes one timeline at one placement as JSON text. ToAHAP expands series into taps, sends the
 * events through WriteEvent and, if the timeline uses curves, its two curves through WriteCurve.
 * Nested timelines are skipped here, because HapticTimelineRender calls ToAHAP separately for
 * those directly inside a timeline. Times are stretched by the placement's scale, and its start is
 * added once per event or curve. Start and end calls on the writer must stay paired, across loops
 * and early returns too.
 */
using System.Text;
using System.Text.Json;
using Engine.Maths;

namespace Foundation.Haptics;

/// <summary>The documents of haptic engines: JSON, with an entry for each event and each curve.</summary>
static partial class HapticTimelineUtility
{
    /// <summary>A value so close to the one that holds without a curve makes none.</summary>
    const float CurveTolerance = 0.01f;

    /// <summary>The format's limit of points per curve.</summary>
    const int MaxCurvePoints = 16;

    static readonly JsonWriterOptions s_layout = new() { Indented = true, IndentSize = 4 };

    public static string ToAHAP(HapticTimeline timeline, in HapticPlacement placement)
    {
        using var stream = new MemoryStream(2048);
        // The writer has a block of its own because disposing it flushes the last bytes into the
        // stream, which must happen before the text is read below.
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
                // Intensity is a factor, so 1 changes nothing and the range is 0 to 1; sharpness
                // is an offset, so 0 changes nothing and it may go down to -1.
                WriteCurve(writer, "HapticIntensityControl", timeline.IntensityCurve, placement, 1, 0, 1);
                WriteCurve(writer, "HapticSharpnessControl", timeline.SharpnessCurve, placement, 0, -1, 1);
            }

            writer.WriteEndArray();
            writer.WriteEndObject();
        }

        // The buffer is usually longer than what was written, so only the first Length bytes are
        // decoded.
        return Encoding.UTF8.GetString(stream.GetBuffer().AsSpan(0, (int)stream.Length));
    }

    static void WriteEvent(Utf8JsonWriter writer, HapticEvent e, in HapticPlacement placement)
    {
        float time = e.Time * placement.TimeScale;
        // FactorAt adds the placement's start itself when it reads the parent curve, so it gets
        // the time without it. An intensity of 0.9 with a factor of 0.5 gives 0.45, written as
        // 0.36 after the global 0.8. The timeline's own curve isn't applied here, since it is
        // written as an entry of its own.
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
            // Point times count from the curve's own time, so the placement's start isn't added
            // again. A key before 0 moves to 0 and takes the curve's value there.
            writer.WriteNumber("Time", time * placement.TimeScale);
            writer.WriteNumber("ParameterValue", Math.Clamp(curve.Evaluate(time), min, max));
            writer.WriteEndObject();
        }

        writer.WriteEndArray();
        writer.WriteEndObject();
        writer.WriteEndObject();

        bool IsDefault(CurveKey key) => MathF.Abs(key.Value - defaultValue) <= CurveTolerance;
    }
}
