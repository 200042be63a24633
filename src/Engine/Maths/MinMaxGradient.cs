using System.Diagnostics.CodeAnalysis;
using Engine.Content;

namespace Engine.Maths;

/// <summary>A colour that may change over time and differ from one particle to the next.</summary>
public sealed class MinMaxGradient : ITextValue<MinMaxGradient>
{
    static readonly Gradient s_none = new();

    public MinMaxGradient(Color color) => ColorMax = color;

    public MinMaxGradient(Color min, Color max) => (Mode, ColorMin, ColorMax) = (MinMaxGradientMode.TwoColors, min, max);

    public MinMaxGradient(Gradient gradient, bool picksAny = false) =>
        (Mode, GradientMax) = (picksAny ? MinMaxGradientMode.RandomColor : MinMaxGradientMode.Gradient, gradient);

    public MinMaxGradient(Gradient min, Gradient max) =>
        (Mode, GradientMin, GradientMax) = (MinMaxGradientMode.TwoGradients, min, max);

    public MinMaxGradientMode Mode { get; }

    public Color ColorMin { get; } = Color.White;

    public Color ColorMax { get; } = Color.White;

    public Gradient GradientMin { get; } = s_none;

    public Gradient GradientMax { get; } = s_none;

    public static string Expected => "a colour, \"white to ink\", one or two gradients, or \"any of coral, sun\"";

    public static implicit operator MinMaxGradient(Color color) => new(color);

    public static bool TryRead(string text, [NotNullWhen(true)] out MinMaxGradient? value) =>
        (value = MinMaxText.ReadGradient(text)) != null;

    /// <param name="time">From 0 to 1.</param>
    /// <param name="random">0 gives the first colour, 1 the second.</param>
    public Color Evaluate(float time, float random = 1) => Mode switch
    {
        MinMaxGradientMode.Color => ColorMax,
        MinMaxGradientMode.Gradient => GradientMax.Evaluate(time),
        MinMaxGradientMode.TwoColors => Color.Lerp(ColorMin, ColorMax, random),
        MinMaxGradientMode.RandomColor => GradientMax.Evaluate(random),
        _ => Color.Lerp(GradientMin.Evaluate(time), GradientMax.Evaluate(time), random),
    };
}

/// <summary>Where a <see cref="MinMaxGradient"/> takes its colours from. The numeric values are stored in files.</summary>
public enum MinMaxGradientMode
{
    Color = 0,
    Gradient = 1,
    TwoColors = 2,
    TwoGradients = 3,

    /// <summary>Any colour of one gradient, whatever the time.</summary>
    RandomColor = 4,
}
