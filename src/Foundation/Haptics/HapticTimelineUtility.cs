namespace Foundation.Haptics;

/// <summary>Turns timelines into what devices play.</summary>
static partial class HapticTimelineUtility
{
    /// <summary>Everything is felt a little weaker than authored.</summary>
    const float GlobalStrengthMultiplier = 0.8f;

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
}
