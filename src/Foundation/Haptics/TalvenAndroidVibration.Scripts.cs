using System.Globalization;

namespace Foundation.Haptics;

/// <summary>Presets, and their scripts: pairs of milliseconds and a strength from 0 to 1.</summary>
public static partial class TalvenAndroidVibration
{
    static readonly char[] s_separators = [' ', ',', '\t', '\n', '\r'];

    public static void Vibrate(VibrationPreset preset)
    {
        if (!CanVibrate()) return;
        preset = preset.Resolve();
        if (preset.AndroidPost26Script.IsNullOrWhiteSpace()) Vibrate(preset.AndroidPost26Duration, preset.AndroidPost26Amplitude);
        else VibratePost26Script(preset.AndroidPost26Script);
    }

    /// <exception cref="FormatException">A word of the script is not a number.</exception>
    public static void VibratePost26Script(string script)
    {
        float[] values = ReadNumbers(script);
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

    static float[] ReadNumbers(string script) =>
    [
        .. script.Split(s_separators, StringSplitOptions.RemoveEmptyEntries)
            .Select(static word => float.Parse(word, NumberStyles.Float, CultureInfo.InvariantCulture)),
    ];
}
