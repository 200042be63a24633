using System.Numerics;

namespace Foundation.Tweening;

/// <summary>The interpolation functions. A progress outside of 0 to 1 extrapolates.</summary>
public static class JTNativeInterpolationFunctions
{
    /// <summary>Keeps logarithms of 0 away.</summary>
    const float Epsilon = 1e-5f;

    /// <summary>For rotations closer than this, linear interpolation replaces the spherical one.</summary>
    const float AlmostEqual = 0.9995f;

    public static Vector4 Interpolate(Vector4 p0, Vector4 p1, float t, JTInterpolation interpolationType) =>
        interpolationType switch
        {
            JTInterpolation.Lerp => Lerp(p0, p1, t),
            JTInterpolation.Slerp => Slerp(p0, p1, t),
            JTInterpolation.Gerp => Gerp(p0, p1, t),
            _ => throw new ArgumentOutOfRangeException(
                nameof(interpolationType), interpolationType, "Invalid interpolation type"),
        };

    /// <summary>Throws if the values can't be interpolated; only <see cref="JTInterpolation.Gerp"/> can't cross 0.</summary>
    public static void ValidateInterpolation(JTInterpolation interpolation, Vector4 p0, Vector4 p1)
    {
        if (interpolation != JTInterpolation.Gerp) return;
        for (int i = 0; i < 4; i++)
        {
            if (MathF.Sign(p0[i] + Epsilon) != MathF.Sign(p1[i] + Epsilon))
                throw new ArgumentException("Gerp interpolation requires p0 and p1 to have the same sign at the same position");
        }
    }

    /// <summary>Meets both ends exactly.</summary>
    public static Vector4 Lerp(Vector4 a, Vector4 b, float t) => a * (1 - t) + b * t;

    /// <summary>Between two unit quaternions, the shorter way round.</summary>
    public static Vector4 Slerp(Vector4 a, Vector4 b, float t)
    {
        float dot = Vector4.Dot(a, b);
        if (dot < 0) (b, dot) = (-b, -dot);
        if (dot >= AlmostEqual) return Vector4.Normalize(Lerp(a, b, t));
        float angle = MathF.Acos(dot);
        return (a * MathF.Sin((1 - t) * angle) + b * MathF.Sin(t * angle)) / MathF.Sin(angle);
    }

    /// <summary>Stays between the two values whatever the progress.</summary>
    public static Vector4 Gerp(Vector4 a, Vector4 b, float t)
    {
        var value = new Vector4(Gerp(a.X, b.X, t), Gerp(a.Y, b.Y, t), Gerp(a.Z, b.Z, t), Gerp(a.W, b.W, t));
        return Vector4.Clamp(value, Vector4.Min(a, b), Vector4.Max(a, b));
    }

    static float Gerp(float a, float b, float t)
    {
        float size = MathF.Exp(float.Lerp(MathF.Log(MathF.Abs(a) + Epsilon), MathF.Log(MathF.Abs(b) + Epsilon), t));
        return a + Epsilon < 0 ? Epsilon - size : size - Epsilon;
    }
}
