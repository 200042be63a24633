namespace Foundation.Haptics;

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
