namespace Engine.Maths;

/// <summary>Where a <see cref="MinMaxCurve"/> takes its values from. Stored files keep the numbers.</summary>
public enum MinMaxMode
{
    Constant = 0,
    Curve = 1,
    TwoCurves = 2,
    TwoConstants = 3,
}
