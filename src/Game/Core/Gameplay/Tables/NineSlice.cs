using System.Numerics;

namespace Core.Gameplay;

/// <summary>Stretches a model to another width and depth without touching its rim.</summary>
/// <param name="Native">Half the size of the model, along x and z.</param>
/// <param name="Half">Half the size that is wanted.</param>
/// <param name="Border">The width of the rim; without one everything stretches.</param>
readonly record struct NineSlice(Vector2 Native, Vector2 Half, Vector2 Border)
{
    /// <summary>The share of half a table that a rim can take at most.</summary>
    const float MaxBorderFraction = 0.9f;

    public Vector3 Map(Vector3 point) =>
        point with { X = Map(point.X, Native.X, Half.X, Border.X), Z = Map(point.Z, Native.Y, Half.Y, Border.Y) };

    public static bool RimFits(float size, float border) => border <= size / 2 * MaxBorderFraction;

    /// <summary>How much of its width the rim keeps.</summary>
    public static float RimScale(float half, float border) =>
        border <= 0 ? 1 : MathF.Min(border, half * MaxBorderFraction) / border;

    static float Map(float value, float native, float half, float border)
    {
        border = MathF.Min(border, half * MaxBorderFraction);
        if (border <= 0) return native > 0 ? value * half / native : value;
        float inner = native - border;
        if (value >= inner) return half - (native - value);
        if (value <= -inner) return value + native - half;
        return inner > 0 ? (half - border) * value / inner : value;
    }
}
