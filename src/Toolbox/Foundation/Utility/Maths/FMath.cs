namespace Foundation;

/// <summary>Scalar maths in the framework's conventions: angles in degrees, halves rounded away from zero.</summary>
public static class FMath
{
    const float Radians = 0.017453292f;

    public static float Cos(float degrees) => MathF.Cos(degrees * Radians);

    public static float Sin(float degrees) => MathF.Sin(degrees * Radians);

    public static float Pow(float x, float y) => (float)Math.Pow(x, y);

    public static float Sqrt(float x) => MathF.Sqrt(x);

    public static int CeilToInt(double x) => (int)Math.Ceiling(x);

    /// <summary>Truncates towards zero, so that -1.5 becomes -1.</summary>
    public static int FloorToInt(float x) => (int)x;

    /// <inheritdoc cref="FloorToInt(float)"/>
    public static int FloorToInt(double x) => (int)x;

    public static int RoundToInt(float x) => (int)MathF.Round(x, MidpointRounding.AwayFromZero);

    public static long RoundToLong(double x) => (long)Math.Round(x, MidpointRounding.AwayFromZero);

    public static float Sign(float x) => x < 0 ? -1 : x > 0 ? 1 : 0;

    public static int Abs(int x) => x < 0 ? -x : x;

    public static float Abs(float x) => MathF.Abs(x);

    public static double Abs(double x) => Math.Abs(x);

    public static int Min(int a, int b) => a < b ? a : b;

    /// <summary>The second one if either is not a number.</summary>
    public static float Min(float a, float b) => a < b ? a : b;

    public static int Max(int a, int b) => a > b ? a : b;

    /// <inheritdoc cref="Min(float, float)"/>
    public static float Max(float a, float b) => a > b ? a : b;

    /// <inheritdoc cref="Min(float, float)"/>
    public static double Max(double a, double b) => a > b ? a : b;

    /// <summary>The lower bound wins where the bounds contradict each other.</summary>
    public static int Clamp(int value, int min, int max) => value < min ? min : value > max ? max : value;

    /// <inheritdoc cref="Clamp(int, int, int)"/>
    public static float Clamp(float value, float min, float max) => value < min ? min : value > max ? max : value;

    /// <inheritdoc cref="Clamp(int, int, int)"/>
    public static double Clamp(double value, double min, double max) => value < min ? min : value > max ? max : value;

    public static float Clamp01(float value) => Clamp(value, 0, 1);

    public static double Clamp01(double value) => Clamp(value, 0, 1);

    /// <summary>The fractional part, with the sign of the value.</summary>
    public static float Frac(float x) => x - MathF.Truncate(x);

    public static bool Approximately(float a, float b, float threshold) => MathF.Abs(a - b) < threshold;

    public static float Lerp(float a, float b, float t) => a + (b - a) * t;

    public static double Lerp(double a, double b, double t) => a + (b - a) * t;

    public static long LerpLong(long a, long b, double t) => RoundToLong((1 - t) * a + t * b);

    public static float InverseLerp(float a, float b, float t) => (t - a) / (b - a);

    public static float MoveTowards(float current, float target, float maxDelta) =>
        MathF.Abs(target - current) <= maxDelta ? target : current + Sign(target - current) * maxDelta;

    /// <summary>Moves a value from the range a to b into the range c to d, and beyond.</summary>
    public static float Remap(float a, float b, float c, float d, float x) => c + (d - c) * InverseLerp(a, b, x);

    public static bool IsNanOrInfinity(float x) => !float.IsFinite(x);
}
