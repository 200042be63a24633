using System.Globalization;
using System.Text;

namespace Foundation;

/// <summary>
/// Appends numbers as plain decimals, the same in every culture and without garbage. Fractions are cut, never rounded:
/// a stored value keeps its text however often it is read and written.
/// </summary>
public static partial class StringBuilderExtensions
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

    public static StringBuilder AppendFast(this StringBuilder builder, float value, int decimalDigits) =>
        AppendFast(builder, value, 0, decimalDigits);

    /// <summary>Works in single precision throughout, so that 0.7 stays 0.70000.</summary>
    public static StringBuilder AppendFast(this StringBuilder builder, float value, int wholeDigits, int decimalDigits)
    {
        if (!(Math.Abs(value) < TooLarge)) return builder.Append(CultureInfo.InvariantCulture, $"{value}");

        float magnitude = MathF.Abs(value);
        float whole = MathF.Truncate(magnitude);
        AppendWhole(builder, value < 0, whole, wholeDigits, decimalDigits);
        if (decimalDigits <= 0) return builder;
        decimalDigits = Math.Min(decimalDigits, MostDecimals);
        return AppendDecimals(builder, (ulong)((magnitude - whole) * (float)PowerOfTen(decimalDigits)), decimalDigits);
    }

    public static StringBuilder AppendFast(this StringBuilder builder, double value, int decimalDigits) =>
        AppendFast(builder, value, 0, decimalDigits);

    public static StringBuilder AppendFast(this StringBuilder builder, double value, int wholeDigits, int decimalDigits)
    {
        if (!(Math.Abs(value) < TooLarge)) return builder.Append(CultureInfo.InvariantCulture, $"{value}");

        double magnitude = Math.Abs(value);
        double whole = Math.Truncate(magnitude);
        AppendWhole(builder, value < 0, whole, wholeDigits, decimalDigits);
        if (decimalDigits <= 0) return builder;
        decimalDigits = Math.Min(decimalDigits, MostDecimals);
        return AppendDecimals(builder, (ulong)((magnitude - whole) * PowerOfTen(decimalDigits)), decimalDigits);
    }

    static void AppendWhole(StringBuilder builder, bool isNegative, double whole, int digits, int decimalDigits)
    {
        // Without decimals -0.5 is 0, not -0.
        if (isNegative && (decimalDigits > 0 || whole > 0)) builder.Append('-');
        AppendMagnitude(builder, (ulong)whole, digits);
    }

    static StringBuilder AppendDecimals(StringBuilder builder, ulong decimals, int digits)
    {
        // The product can round up to a whole one.
        ulong most = (ulong)PowerOfTen(digits) - 1;
        return AppendMagnitude(builder.Append('.'), Math.Min(decimals, most), digits);
    }

    static StringBuilder AppendMagnitude(StringBuilder builder, ulong magnitude, int digits)
    {
        int missing = digits - magnitude.GetDigitCount();
        if (missing > 0) builder.Append('0', missing);
        return builder.Append(magnitude);
    }

    static double PowerOfTen(int exponent)
    {
        double power = 1;
        for (int i = 0; i < exponent; i++) power *= 10;
        return power;
    }
}
