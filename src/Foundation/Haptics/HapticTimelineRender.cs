using System.Text.Json.Serialization;

namespace Foundation.Haptics;

/// <summary>
/// A timeline made ready to play, in two forms that feel the same: documents for devices with a haptic engine, waveforms for
/// those with a motor. All entries of one form start together.
/// </summary>
public sealed class HapticTimelineRender
{
    [JsonConstructor]
    public HapticTimelineRender() { }

    /// <summary>The timeline's own events come first, then each timeline within it.</summary>
    public HapticTimelineRender(HapticTimeline timeline)
    {
        if (timeline.Events.Exists(static e => !e.IsSubTimeline)) Add(timeline, new HapticPlacement(timeline.TimeScale));
        foreach (var e in timeline.Events)
        {
            if (!e.IsSubTimeline || e.SubHapticAsset == null) continue;
            var inner = e.SubHapticAsset.Timeline;
            Add(inner, new HapticPlacement(inner.TimeScale)
            {
                Start = e.Time * timeline.TimeScale,
                Intensity = e.Intensity,
                ParentCurve = timeline.UseCurve ? timeline.IntensityCurve : null,
                ParentTimeScale = timeline.TimeScale,
            });
        }
    }

    public List<string> Ahaps { get; init; } = [];

    /// <summary>By which a device knows the documents; empty until <see cref="HapticTimelineAsset.TryInitialize"/>.</summary>
    public List<string> AhapNames { get; set; } = [];

    public List<HapticAndroidWaveform> Waveforms { get; init; } = [];

    /// <summary>There is something to play.</summary>
    [JsonIgnore]
    public bool IsValid => Ahaps is { Count: > 0 } && Waveforms is { Count: > 0 };

    void Add(HapticTimeline timeline, in HapticPlacement placement)
    {
        Ahaps.Add(HapticTimelineUtility.ToAHAP(timeline, placement));
        Waveforms.Add(HapticTimelineUtility.ToWaveform(timeline, placement));
    }
}
