using System.Globalization;
using System.Text;

namespace Foundation;

/// <summary>Formats durations without allocating, and provides the number separators.</summary>
public static class FormattingUtility
{
    /// <summary>More than any countdown needs.</summary>
    const int LongestTime = 128;

    public static readonly CultureInfo InvariantCulture = CultureInfo.InvariantCulture;
    public static readonly string CultureDecimalSeparator = CultureInfo.CurrentCulture.NumberFormat.NumberDecimalSeparator;
    public static readonly string CultureThousandsSeparator = CultureInfo.CurrentCulture.NumberFormat.NumberGroupSeparator;

    /// <summary>For labels whose digits all are equally wide: a narrow separator that opens the digits after it.</summary>
    public static readonly string MonospaceThousandsSeparator = $"<mspace=0.4em>{CultureThousandsSeparator}<mspace=0.67em>";

    /// <returns>The number of characters written.</returns>
    public static int Format(TimeSpan timeSpan, TimeSpanFormat format, Span<char> destination)
    {
        string pattern = format.Value;
        if (string.IsNullOrWhiteSpace(pattern))
            throw new ArgumentException("Format string is null or whitespace", nameof(format.Value));

        // A single letter would be taken for one of .NET's standard format strings.
        if (pattern.Length == 1) pattern = "%" + pattern;
        try
        {
            if (timeSpan.TryFormat(destination, out int written, pattern, InvariantCulture)) return written;
        }
        catch (FormatException)
        {
        }
        throw new FormatException($"Failed to format {timeSpan} with format \"{format.Value}\"");
    }

    public static void Format(TimeSpan timeSpan, TimeSpanFormat format, StringBuilder sb)
    {
        Span<char> text = stackalloc char[LongestTime];
        sb.Append(text[..Format(timeSpan, format, text)]);
    }
}
