using System.Diagnostics.CodeAnalysis;
using Engine.Content;

namespace Engine.Maths;

/// <summary>
/// A number that may change over time and differ from one particle to the next, within a lower and an upper bound.
/// </summary>
public sealed class MinMaxCurve : ITextValue<MinMaxCurve>
{
    static readonly Curve s_none = new();

    public MinMaxCurve(float constant) => ConstantMax = constant;

    public MinMaxCurve(float min, float max) => (Mode, ConstantMin, ConstantMax) = (MinMaxMode.TwoConstants, min, max);

    public MinMaxCurve(Curve curve, float multiplier = 1) => (Mode, CurveMax, Multiplier) = (MinMaxMode.Curve, curve, multiplier);

    public MinMaxCurve(Curve min, Curve max, float multiplier = 1) =>
        (Mode, CurveMin, CurveMax, Multiplier) = (MinMaxMode.TwoCurves, min, max, multiplier);

    public MinMaxMode Mode { get; }

    public float ConstantMin { get; }

    public float ConstantMax { get; }

    public Curve CurveMin { get; } = s_none;

    public Curve CurveMax { get; } = s_none;

    /// <summary>Of the curves; constants are as they stand.</summary>
    public float Multiplier { get; } = 1;

    public static string Expected => "a number, \"1 to 3\", or the keys of one or two curves";

    public static implicit operator MinMaxCurve(float constant) => new(constant);

    public static bool TryRead(string text, [NotNullWhen(true)] out MinMaxCurve? value) =>
        (value = MinMaxText.ReadCurve(text)) != null;

    /// <param name="time">From 0 to 1 as a rule.</param>
    /// <param name="random">0 gives the lower bound, 1 the upper one.</param>
    public float Evaluate(float time, float random = 1) => Mode switch
    {
        MinMaxMode.Constant => ConstantMax,
        MinMaxMode.Curve => CurveMax.Evaluate(time) * Multiplier,
        MinMaxMode.TwoConstants => float.Lerp(ConstantMin, ConstantMax, Math.Clamp(random, 0, 1)),
        _ => float.Lerp(CurveMin.Evaluate(time), CurveMax.Evaluate(time), Math.Clamp(random, 0, 1)) * Multiplier,
    };

    /// <summary>The same with all values multiplied.</summary>
    public MinMaxCurve Scale(float factor) => Mode switch
    {
        MinMaxMode.Constant => new MinMaxCurve(ConstantMax * factor),
        MinMaxMode.TwoConstants => new MinMaxCurve(ConstantMin * factor, ConstantMax * factor),
        MinMaxMode.Curve => new MinMaxCurve(CurveMax, Multiplier * factor),
        _ => new MinMaxCurve(CurveMin, CurveMax, Multiplier * factor),
    };
}

/// <summary>Where a <see cref="MinMaxCurve"/> takes its values from. The numeric values are stored in files.</summary>
public enum MinMaxMode
{
    Constant = 0,
    Curve = 1,
    TwoCurves = 2,
    TwoConstants = 3,
}
