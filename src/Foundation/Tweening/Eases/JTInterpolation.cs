namespace Foundation.Tweening;

/// <summary>How values are interpolated between start and end.</summary>
public enum JTInterpolation
{
    /// <summary>Straight.</summary>
    Lerp = 0,

    /// <summary>Round, for rotations.</summary>
    Slerp = 1,

    /// <summary>By equal factors, for scales. Start and end must have the same signs.</summary>
    Gerp = 2,
}
