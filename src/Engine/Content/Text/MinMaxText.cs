/*
 * Splits a text at "to" and has CurveText or GradientText read each end, then picks the simplest
 * form that holds the result: one constant, two constants, one curve or gradient, or two. Null
 * means that an end is invalid or that there are more than two.
 */
using Engine.Maths;

namespace Engine.Content;

/// <summary>Randomized values: two constants, curves, colours or gradients with "to" between them.</summary>
static class MinMaxText
{
    const string Between = " to ", Any = "any of ";

    public static MinMaxCurve? ReadCurve(string text)
    {
        string[] ends = text.Split(Between);
        if (ends.Length > 2 || CurveText.Read(ends[0]) is not Curve low) return null;
        // A single end stands in for both, so the tests below need no case of their own.
        var high = ends.Length == 2 ? CurveText.Read(ends[1]) as Curve : low;
        if (high == null) return null;
        // Both ends must have a single key: "1 to 0 0, 1 1" stays a pair of curves.
        if (IsConstant(low) && IsConstant(high))
            return ends.Length == 1 ? new MinMaxCurve(low.Evaluate(0)) : new MinMaxCurve(low.Evaluate(0), high.Evaluate(0));
        return ends.Length == 1 ? new MinMaxCurve(low) : new MinMaxCurve(low, high);

        static bool IsConstant(Curve curve) => curve.Keys.Length == 1;
    }

    public static MinMaxGradient? ReadGradient(string text)
    {
        // Tested before the split, so the rest is read as one gradient.
        if (text.StartsWith(Any, StringComparison.Ordinal))
            return GradientText.Read(text[Any.Length..]) is Gradient all ? new MinMaxGradient(all, picksAny: true) : null;
        string[] ends = text.Split(Between);
        if (ends.Length > 2 || GradientText.Read(ends[0]) is not Gradient low) return null;
        var high = ends.Length == 2 ? GradientText.Read(ends[1]) as Gradient : low;
        if (high == null) return null;
        if (low.Keys.Length == 1 && high.Keys.Length == 1)
            return ends.Length == 1 ? new MinMaxGradient(low.Evaluate(0)) : new MinMaxGradient(low.Evaluate(0), high.Evaluate(0));
        return ends.Length == 1 ? new MinMaxGradient(low) : new MinMaxGradient(low, high);
    }
}
