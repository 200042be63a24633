namespace Foundation.Curves;

/// <summary>What the one number of a <see cref="BezierCurveAnimator"/> means.</summary>
public enum MovementMethod
{
    /// <summary>Seconds for the whole way.</summary>
    Time = 0,

    /// <summary>Distance a second.</summary>
    Speed = 1,
}
