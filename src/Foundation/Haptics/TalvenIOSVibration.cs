using Foundation.Timing;

namespace Foundation.Haptics;

/// <summary>Drives the haptic engine, where the game runs on a phone that has one.</summary>
public static class TalvenIOSVibration
{
    /// <summary>Single taps are weakened by the same factor as those of timelines.</summary>
    const float IntensityMultiplier = 0.8f;

    static bool s_isEnabled = true;

    public static bool HasVibrator => NativePlugins.Haptics is { HasVibrator: true };

    public static bool HasHapticsSupport => NativePlugins.Haptics is { HasHapticsSupport: true };

    public static bool CanVibrate() => s_isEnabled && HasVibrator;

    public static void SetEnabled(bool enabled) => s_isEnabled = enabled;

    public static void Vibrate(float intensity, float sharpness)
    {
        if (CanVibrate()) NativePlugins.Haptics?.Tap(intensity * IntensityMultiplier, sharpness);
    }

    public static void Vibrate(VibrationPreset preset)
    {
        if (!CanVibrate()) return;
        preset = preset.Resolve();
        if (!CheckSupport()) return;
        if (preset.HapticTimelineAsset != null) HapticPlayer.PlayTimeline(preset.HapticTimelineAsset, 1);
        else if (preset.IOSScript.IsNullOrWhiteSpace()) Vibrate(preset.IOSIntensity, preset.IOSSharpness);
        else VibrateIOSScript(preset.IOSScript);
    }

    /// <summary>One tap between two presets. Timelines and scripts don't count.</summary>
    public static void VibrateInterpolate(VibrationPreset a, VibrationPreset b, float t)
    {
        if (!CanVibrate()) return;
        (a, b, t) = (a.Resolve(), b.Resolve(), Math.Clamp(t, 0, 1));
        if (CheckSupport()) Vibrate(float.Lerp(a.IOSIntensity, b.IOSIntensity, t), float.Lerp(a.IOSSharpness, b.IOSSharpness, t));
    }

    /// <param name="script">For each tap: the milliseconds since the one before, its intensity and its sharpness.</param>
    /// <exception cref="FormatException">The script is not made of such triples.</exception>
    public static void VibrateIOSScript(string script)
    {
        float[] values = VibrationScript.Read(script);
        if (values.Length % 3 != 0) throw new FormatException("Invalid iOS script format: " + script);
        PlayIOSScriptValuesAsync(values).Forget();
    }

    static async Promise PlayIOSScriptValuesAsync(float[] values)
    {
        float clock = TimeUtility.ClampedDeltaTime, due = 0;
        for (int i = 0; i < values.Length; i += 3)
        {
            due += values[i] / 1000;
            while (clock < due)
            {
                await Promise.Yield();
                clock += TimeUtility.ClampedDeltaTime;
            }

            Vibrate(Math.Clamp(values[i + 1], 0, 1), Math.Clamp(values[i + 2], 0, 1));
        }
    }

    static bool CheckSupport()
    {
        if (!HasHapticsSupport) Log.Warning("No haptics support.");
        return HasHapticsSupport;
    }
}
