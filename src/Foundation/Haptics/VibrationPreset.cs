using Engine.Maths;
using Engine.Objects;

namespace Foundation.Haptics;

/// <summary>An authored vibration: one pulse or a script of several, played once or repeatedly.</summary>
public sealed class VibrationPreset : DataAsset
{
    /// <summary>A longer chain of aliases is treated as a cycle.</summary>
    const int MaxHops = 10;

    static VibrationPreset? s_debugPreset;

    /// <summary>For trying out a device.</summary>
    public static VibrationPreset DebugPreset
    {
        get
        {
            if (s_debugPreset != null) return s_debugPreset;
            s_debugPreset = Create<VibrationPreset>("Debug");
            (s_debugPreset.AndroidPost26Duration, s_debugPreset.AndroidPost26Amplitude) = (10, 70);
            s_debugPreset.AndroidPre26Duration = 32;
            (s_debugPreset.IOSIntensity, s_debugPreset.IOSSharpness) = (0.5f, 0.85f);
            return s_debugPreset;
        }
    }

    /// <summary>Makes this preset an alias of that one.</summary>
    [Authored] public VibrationPreset? CopyFrom { get; set; }

    /// <summary>Milliseconds, for motors that know one strength only.</summary>
    [Authored] public int AndroidPre26Duration { get; set; } = 35;

    /// <summary>For such motors, instead of the single pulse: pairs of milliseconds, a pause and the pulse after it.</summary>
    [Authored] public string AndroidPre26Script { get; set; } = "";

    /// <summary>Milliseconds.</summary>
    [Authored] public int AndroidPost26Duration { get; set; } = 9;

    /// <summary>From 0 to 255.</summary>
    [Authored] public int AndroidPost26Amplitude { get; set; } = 220;

    /// <summary>In place of one push: pairs of milliseconds and strength (0 to 1), such as "40, 1, 60, 0, 40, 0.5".</summary>
    [Authored] public string AndroidPost26Script { get; set; } = "";

    /// <summary>Played by haptic engines instead of the settings below.</summary>
    [Authored] public HapticTimelineAsset? HapticTimelineAsset { get; set; }

    /// <summary>From 0 to 1, for haptic engines.</summary>
    [Authored] public float IOSIntensity { get; set; } = 0.35f;

    /// <summary>From 0, dull, to 1, crisp.</summary>
    [Authored] public float IOSSharpness { get; set; } = 0.75f;

    /// <summary>
    /// For haptic engines, instead of one tap: milliseconds since the tap before, intensity and sharpness of each.
    /// </summary>
    [Authored] public string IOSScript { get; set; } = "";

    [Authored] public TalvenVibration.RepeatMode RepeatMode { get; set; }

    /// <summary>How often it plays in all.</summary>
    [Authored] public int FixedCount { get; set; } = 2;

    [Authored] public int FixedCountIntervalMs { get; set; } = TalvenVibration.TICK_INTERVAL;

    /// <summary>Milliseconds to the next play over the time of the whole run, from 0 to 1.</summary>
    [Authored]
    public Curve IntervalCurve { get; set; } = Curve.Straight(0, TalvenVibration.TICK_INTERVAL, 1, TalvenVibration.MID_INTERVAL);

    [Authored] public int IntervalCurveDefaultDurationMs { get; set; } = TalvenVibration.LONG_INTERVAL;

    /// <summary>The preset that is played in the end.</summary>
    public VibrationPreset Resolve()
    {
        var preset = this;
        for (int hop = 0; hop < MaxHops; hop++)
        {
            if (preset.CopyFrom == null) return preset;
            preset = preset.CopyFrom;
        }

        throw new InvalidOperationException("Cyclic dependency in vibration preset " + preset.Name);
    }
}
