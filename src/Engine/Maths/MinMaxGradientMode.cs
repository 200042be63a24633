namespace Engine.Maths;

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
