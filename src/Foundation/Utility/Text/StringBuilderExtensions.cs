using System.Globalization;
using System.Numerics;
using System.Text;

namespace Foundation;

/// <summary>
/// Appends numbers as plain decimals, the same in every culture and without garbage. Fractions are cut, never rounded:
/// a stored value keeps its text however often it is read and written.
/// </summary>
public static class StringBuilderExtensions
{
    /// <summary>From here on a whole part doesn't fit a 64-bit integer, and the number is written with an exponent.</summary>
    const double TooLarge = 1e18;

    const int MostDecimals = 18;

    /// <param name="digits">The least number of digits, filled up with zeros.</param>
    public static StringBuilder AppendFast(this StringBuilder builder, int value, int digits = 0) =>
        AppendFast(builder, (long)value, digits);

    public static StringBuilder AppendFast(this StringBuilder builder, long value, int digits = 0)
    {
        if (value < 0) builder.Append('-');
        return AppendMagnitude(builder, value < 0 ? (ulong)-value : (ulong)value, digits);
    }

    public static StringBuilder AppendFast<T>(this StringBuilder builder, T value, int decimalDigits)
        where T : IFloatingPointIeee754<T> =>
        AppendFast(builder, value, 0, decimalDigits);

    /// <summary>Works in the value's own precision throughout, so that a single 0.7 stays 0.70000.</summary>
    public static StringBuilder AppendFast<T>(this StringBuilder builder, T value, int wholeDigits, int decimalDigits)
        where T : IFloatingPointIeee754<T>
    {
        var magnitude = T.Abs(value);
        if (!(magnitude < T.CreateChecked(TooLarge))) return builder.Append(CultureInfo.InvariantCulture, $"{value}");

        var whole = T.Truncate(magnitude);
        // Without decimals -0.5 is 0, not -0.
        if (value < T.Zero && (decimalDigits > 0 || whole > T.Zero)) builder.Append('-');
        AppendMagnitude(builder, ulong.CreateChecked(whole), wholeDigits);
        if (decimalDigits <= 0) return builder;

        decimalDigits = Math.Min(decimalDigits, MostDecimals);
        ulong scale = 10ul.Pow(decimalDigits);
        // The product can round up to a whole one.
        ulong decimals = Math.Min(ulong.CreateChecked((magnitude - whole) * T.CreateChecked(scale)), scale - 1);
        return AppendMagnitude(builder.Append('.'), decimals, decimalDigits);
    }

    static StringBuilder AppendMagnitude(StringBuilder builder, ulong magnitude, int digits)
    {
        int missing = digits - magnitude.GetDigitCount();
        if (missing > 0) builder.Append('0', missing);
        return builder.Append(magnitude);
    }

    /// <param name="count">How many characters to search; all to the end if negative.</param>
    /// <returns>-1 if the word doesn't stand wholly within them.</returns>
    public static int IndexOf(this StringBuilder sb, string word, int start = 0, int count = -1)
    {
        CheckArguments(sb, word);
        if (word.Length == 0) return 0;
        if ((uint)start >= (uint)sb.Length) throw new ArgumentOutOfRangeException(nameof(start), "start is out of range");

        if (count < 0) count = sb.Length - start;
        if (count > sb.Length - start) return -1;
        for (int last = start + count - word.Length; start <= last; start++)
        {
            if (Matches(sb, start, word)) return start;
        }
        return -1;
    }

    /// <summary>Whether the word stands at that place.</summary>
    public static bool Matches(this StringBuilder sb, int start, string word)
    {
        CheckArguments(sb, word);
        if (word.Length > sb.Length - start) return word.Length == 0;
        for (int i = 0; i < word.Length; i++)
        {
            if (sb[start + i] != word[i]) return false;
        }
        return true;
    }

    static void CheckArguments(StringBuilder sb, string word)
    {
        if (sb == null) throw new ArgumentNullException(nameof(sb), "sb cannot be null");
        if (word == null) throw new ArgumentNullException(nameof(word), "word cannot be null");
    }
}
