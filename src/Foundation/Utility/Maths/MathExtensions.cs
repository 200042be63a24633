using System.Numerics;

namespace Foundation;

public static class MathExtensions
{
    public static T AtLeast<T>(this T value, T cap) where T : INumber<T> => T.Max(value, cap);

    /// <summary>Whole numbers only; wraps around where the result doesn't fit.</summary>
    public static T Pow<T>(this T x, int y) where T : IBinaryInteger<T>
    {
        var power = T.One;
        for (int i = 0; i < y; i++) power *= x;
        return power;
    }

    public static int GetDigitCount(this int n) => GetDigitCount((long)n);

    public static int GetDigitCount(this long n) => GetDigitCount(n < 0 ? (ulong)-n : (ulong)n);

    public static int GetDigitCount(this ulong n)
    {
        int digits = 1;
        while (n >= 10)
        {
            n /= 10;
            digits++;
        }
        return digits;
    }

    public static bool IsNanOrInfinity(this float value) => !float.IsFinite(value);

    /// <summary>Whether any of the four components is NaN or infinite.</summary>
    public static bool IsNanOrInfinity(this Vector4 v) => v * 0 != Vector4.Zero;

    /// <summary>The greatest number that divides both.</summary>
    public static int GCD(int a, int b)
    {
        while (b != 0) (a, b) = (b, a % b);
        return a;
    }

    public static bool Coprime(int a, int b) => GCD(a, b) == 1;
}
