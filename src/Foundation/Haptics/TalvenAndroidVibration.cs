using Engine.Device;
using Foundation.Timing;

namespace Foundation.Haptics;

/// <summary>
/// Drives the vibration motor. One that can't vary its strength plays nothing but presets, by values of their own: at full
/// strength, a timeline's light taps would be too harsh.
/// </summary>
public static class TalvenAndroidVibration
{
    /// <summary>The motor has to come to rest: only every other frame may start it.</summary>
    const int CooldownFrameCount = 1;

    static int s_lastVibrationFrame = -1;
    static bool s_isEnabled = true;

    public static bool HasVibrator => Platform.Vibrator.IsPresent;

    public static bool HasAmplitudeControl => Platform.Vibrator.HasAmplitudeControl;

    static bool MayRun => s_isEnabled && HasVibrator;

    public static bool CanVibrate() => MayRun && HasAmplitudeControl;

    public static void SetEnabled(bool enabled) => s_isEnabled = enabled;

    /// <param name="milliseconds">How long.</param>
    /// <param name="amplitude">From 0 to 255.</param>
    public static void Vibrate(int milliseconds, int amplitude)
    {
        if (CanVibrate() && IsOffCooldown()) VibrateDirect(milliseconds, amplitude);
    }

    /// <summary>Bypasses the settings and the cooldown. May be called from any thread.</summary>
    public static void VibrateDirect(int milliseconds, int amplitude) => Platform.Vibrator.Vibrate(milliseconds, amplitude);

    public static void Click() => Vibrate(20, 90);

    public static void Cancel() => Platform.Vibrator.Cancel();

    /// <summary>Plays the preset's script or push for this kind of motor.</summary>
    public static void Vibrate(VibrationPreset preset)
    {
        if (!MayRun) return;
        preset = preset.Resolve();
        if (HasAmplitudeControl)
        {
            if (preset.AndroidPost26Script.IsNullOrWhiteSpace())
                Vibrate(preset.AndroidPost26Duration, preset.AndroidPost26Amplitude);
            else VibratePost26Script(preset.AndroidPost26Script);
        }
        else if (preset.AndroidPre26Script.IsNullOrWhiteSpace()) VibrateFully(preset.AndroidPre26Duration);
        else VibratePre26Script(preset.AndroidPre26Script);
    }

    /// <summary>One push between two presets. Scripts don't count.</summary>
    public static void VibrateInterpolate(VibrationPreset a, VibrationPreset b, float t)
    {
        if (!MayRun) return;
        (a, b) = (a.Resolve(), b.Resolve());
        if (!HasAmplitudeControl) VibrateFully(Lerp(a.AndroidPre26Duration, b.AndroidPre26Duration, t));
        else
        {
            Vibrate(
                Lerp(a.AndroidPost26Duration, b.AndroidPost26Duration, t),
                Lerp(a.AndroidPost26Amplitude, b.AndroidPost26Amplitude, t));
        }
    }

    /// <param name="script">Pairs of milliseconds and a strength from 0 to 1.</param>
    /// <exception cref="FormatException">A word of the script is not a number.</exception>
    public static void VibratePost26Script(string script)
    {
        float[] values = VibrationScript.Read(script);
        if (values.Length % 2 != 0)
        {
            Log.Error($"Invalid APost26 script format ({values.Length}): {script}");
            return;
        }

        long[] timings = new long[values.Length / 2];
        int[] amplitudes = new int[timings.Length];
        for (int i = 0; i < timings.Length; i++)
        {
            timings[i] = (long)values[2 * i];
            amplitudes[i] = Math.Clamp((int)MathF.Round(values[2 * i + 1] * 255), 0, 255);
        }

        HapticPlayer.PlayWaveform(timings, amplitudes, 1);
    }

    /// <param name="script">Pairs of milliseconds: a pause, and the push after it.</param>
    /// <exception cref="FormatException">The script is not made of such pairs.</exception>
    public static void VibratePre26Script(string script)
    {
        float[] values = VibrationScript.Read(script);
        if (values.Length % 2 != 0) throw new FormatException("Invalid APre26 script format: " + script);
        PlayPre26ScriptAsync(values).Forget();
    }

    /// <summary>For motors without amplitude control.</summary>
    static void VibrateFully(int milliseconds)
    {
        if (MayRun && IsOffCooldown()) VibrateDirect(milliseconds, 1);
    }

    static bool IsOffCooldown()
    {
        int frame = TimeUtility.FrameCount;
        if (s_lastVibrationFrame + CooldownFrameCount >= frame) return false;
        s_lastVibrationFrame = frame;
        return true;
    }

    static async Promise PlayPre26ScriptAsync(float[] values)
    {
        for (int i = 0; i < values.Length; i += 2)
        {
            await Promise.Wait(values[i] / 1000);
            VibrateFully((int)MathF.Round(values[i + 1]));
            await Promise.Wait(values[i + 1] / 1000);
        }
    }

    static int Lerp(int a, int b, float t) => (int)MathF.Round(float.Lerp(a, b, Math.Clamp(t, 0, 1)));
}
