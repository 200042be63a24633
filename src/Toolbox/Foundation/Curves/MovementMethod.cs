namespace Foundation.Curves;

/// <summary>Whether a <see cref="BezierCurveAnimator"/> is set by speed or by duration.</summary>
public enum MovementMethod
{
    /// <summary>Seconds for the whole way.</summary>
    Time = 0,

    /// <summary>Distance a second.</summary>
    Speed = 1,
}
