using Engine.Maths;
using Engine.Objects;

namespace Foundation.Haptics;

/// <summary>A tap or vibration at one time of a <see cref="HapticTimeline"/>.</summary>
public sealed record HapticEvent
{
    /// <summary>Seconds from the start of the timeline, before its <see cref="HapticTimeline.TimeScale"/>.</summary>
    [Authored] public float Time { get; set; }

    [Authored] public HapticEventType Type { get; set; } = HapticEventType.Transient;

    /// <summary>From 0 to 1. Of another timeline: the factor of all that it does.</summary>
    [Authored] public float Intensity { get; set; } = 0.9f;

    /// <summary>From 0, dull, to 1, crisp. Only some devices can tell the difference.</summary>
    [Authored] public float Sharpness { get; set; } = 0.9f;

    /// <summary>Seconds; of a series, from its first tap to its last.</summary>
    [Authored] public float Duration { get; set; } = 0.1f;

    [Authored] public HapticTimelineAsset? SubHapticAsset { get; set; }

    /// <summary>Factor of the intensity over a series.</summary>
    [Authored] public Curve? IntensityCurve { get; set; }

    /// <summary>Added to the sharpness over a series.</summary>
    [Authored] public Curve? SharpnessCurve { get; set; }

    /// <summary>How many taps a series has.</summary>
    [Authored] public int Count { get; set; } = 4;

    public bool IsTransient => Type == HapticEventType.Transient;

    public bool IsContinuous => Type == HapticEventType.Continuous;

    public bool IsSubTimeline => Type == HapticEventType.SubTimeline;

    public bool IsTransientSeries => Type == HapticEventType.TransientSeries;
}

public enum HapticEventType
{
    /// <summary>A short tap.</summary>
    Transient = 5,

    /// <summary>A held vibration.</summary>
    Continuous = 10,

    /// <summary>Another timeline, within this one.</summary>
    SubTimeline = 15,

    /// <summary>Taps at even distances.</summary>
    TransientSeries = 20,
}
