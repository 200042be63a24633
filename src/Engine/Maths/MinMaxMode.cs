namespace Engine.Maths;

/// <summary>Where a <see cref="MinMaxCurve"/> takes its values from. The numeric values are stored in files.</summary>
public enum MinMaxMode
{
    Constant = 0,
    Curve = 1,
    TwoCurves = 2,
    TwoConstants = 3,
}
