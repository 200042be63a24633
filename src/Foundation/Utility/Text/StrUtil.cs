using System.Globalization;

namespace Foundation;

/// <summary>Converts numbers to and from the plain decimal text of settings and saves, and concatenates strings.</summary>
public static class StrUtil
{
    const int DefaultDecimals = 5;

    public static string ToStringFast(int value, int digits = -1) => ToStringFast((long)value, digits);

    public static string ToStringFast(long value, int digits = -1)
    {
        if (digits < 2) return value.ToString(CultureInfo.InvariantCulture);
        return StringBuilderPool.GetStringAndRelease(StringBuilderPool.Get().AppendFast(value, digits));
    }

    /// <summary>A whole value is written without decimals: 12 stays 12, 12.5 becomes 12.50000.</summary>
    public static string ToStringFast(float value, int decimalDigits = -1)
    {
        if (value == MathF.Truncate(value)) decimalDigits = 0;
        else if (decimalDigits < 0) decimalDigits = DefaultDecimals;
        return StringBuilderPool.GetStringAndRelease(StringBuilderPool.Get().AppendFast(value, decimalDigits));
    }

    /// <summary>Always with its decimals: 12 becomes 12.00000.</summary>
    public static string ToStringFast(double value, int decimalDigits = -1)
    {
        if (decimalDigits < 0) decimalDigits = DefaultDecimals;
        return StringBuilderPool.GetStringAndRelease(StringBuilderPool.Get().AppendFast(value, decimalDigits));
    }

    public static string Build(string s0, string s1) => string.Concat(s0, s1);

    public static string Build(string s0, string s1, string s2) => string.Concat(s0, s1, s2);

    public static string Build(string s0, string s1, string s2, string s3) => string.Concat(s0, s1, s2, s3);
}
