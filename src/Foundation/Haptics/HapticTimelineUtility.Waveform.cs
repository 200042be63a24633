/*
 * Samples a timeline every 5 ms and packs the result into segments of length and amplitude.
 * ToWaveform finds the span of the events, puts silence before it, gets each sample from
 * GetAndroidInstantaneousAmplitude, then merges similar neighbours and trims a weak end. Sample
 * times count from the timeline's own start; the placement's start enters only through the silent
 * lead and FactorAt. Timings and amplitudes must grow and shrink together, since HapticPlayer
 * reads both by one index.
 */
namespace Foundation.Haptics;

/// <summary>The waveforms of motors: the whole timeline is sampled, and samples that feel alike become one segment.</summary>
static partial class HapticTimelineUtility
{
    /// <summary>Milliseconds from sample to sample.</summary>
    const int AndroidMinDurationMs = 5;

    /// <summary>How long a motor runs for a tap.</summary>
    public const int AndroidTransientMs = 20;
    const float AndroidTransientDuration = AndroidTransientMs / 1000f;

    /// <summary>Amplitudes that differ by no more feel alike.</summary>
    const int AndroidAmplitudeThreshold = 5;

    /// <summary>Weaker ends are left out.</summary>
    const int AndroidMinAmplitude = 5;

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
        // With a first event at 0.1 s and a placement start of 0.5 s, the lead is 600 ms of
        // silence, yet sampling begins at 100, because event times don't include the placement.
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
            // The first sample never merges into the silent lead. Later ones are compared with the
            // sample that opened the segment: after 100, 104 merges, but 106 opens a new one, so a
            // slow ramp still becomes steps.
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
            // Overlapping events add up, and the end is exclusive: a tap at 0 counts for the
            // samples at 0, 5, 10 and 15 ms, not at 20.
            if (!e.IsSubTimeline && begin <= now && now < begin + AndroidLength(e, placement.TimeScale)) sum += e.Intensity;
        }

        // Dividing by the scale leads back to authored seconds, in which the curve is read.
        if (timeline is { UseCurve: true, IntensityCurve.Keys.Length: > 1 })
            sum *= timeline.IntensityCurve.Evaluate(now / placement.TimeScale);
        // A lone event of intensity 1 with no curves comes to 0.8, which the default exponent of
        // 1.4 turns into amplitude 186.
        float intensity = Math.Clamp(sum * placement.FactorAt(now) * GlobalStrengthMultiplier, 0, 1);
        return IOSIntensityToAndroidAmplitude(intensity, timeline.RenderSettings);
    }

    /// <summary>The thousandth keeps full strength from being rounded down.</summary>
    public static int IOSIntensityToAndroidAmplitude(float intensity, HapticRenderSettings settings) =>
        (int)(0.001f + MathF.Pow(intensity, settings.AndroidIntensityExponent) * 255);

    /// <summary>
    /// The time scale stretches held vibrations only; a tap keeps its 20 ms.
    /// </summary>
    static float AndroidLength(HapticEvent e, float timeScale) =>
        e.IsContinuous ? e.Duration * timeScale : AndroidTransientDuration;

    static int ToMs(float seconds) => (int)MathF.Round(seconds * 1000, MidpointRounding.AwayFromZero);
}
