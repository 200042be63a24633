namespace Engine.Maths;

/// <summary>Small functions of one or two numbers that <see cref="MathF"/> lacks.</summary>
public static class Mathx
{
    /// <summary>A soft way from 0 to 1 that starts and ends flat; outside of 0 to 1 it holds its ends.</summary>
    public static float SmoothStep(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return t * t * (3 - 2 * t);
    }

    /// <summary>The value brought into 0 to length by whole lengths, for negative values too.</summary>
    public static float Repeat(float value, float length) => Math.Clamp(value - MathF.Floor(value / length) * length, 0, length);

    /// <summary>A step of at most the given size that never passes the target.</summary>
    public static float MoveTowards(float current, float target, float maxStep) =>
        MathF.Abs(target - current) <= maxStep ? target : current + MathF.CopySign(maxStep, target - current);

    /// <summary>Equal but for rounding. Not-a-number equals nothing, itself included.</summary>
    public static bool Approximately(float a, float b) =>
        MathF.Abs(a - b) < MathF.Max(1e-6f * MathF.Max(MathF.Abs(a), MathF.Abs(b)), 8 * float.Epsilon);
}
