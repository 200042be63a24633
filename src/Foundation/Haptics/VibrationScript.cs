using System.Globalization;

namespace Foundation.Haptics;

/// <summary>Parses the scripts in which presets describe several pulses: numbers separated by spaces or commas.</summary>
static class VibrationScript
{
    static readonly char[] s_separators = [' ', ',', '\t', '\n', '\r'];

    /// <exception cref="FormatException">A word is not a number.</exception>
    public static float[] Read(string script) =>
    [
        .. script.Split(s_separators, StringSplitOptions.RemoveEmptyEntries)
            .Select(static word => float.Parse(word, NumberStyles.Float, CultureInfo.InvariantCulture)),
    ];
}
