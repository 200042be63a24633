using System.Globalization;

namespace Foundation.Haptics;

/// <summary>The texts in which presets describe several pushes: numbers with blanks or commas between them.</summary>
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
