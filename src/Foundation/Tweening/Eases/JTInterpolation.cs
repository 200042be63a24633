namespace Foundation.Tweening;

/// <summary>The way that values take between their start and their end.</summary>
public enum JTInterpolation
{
    /// <summary>Straight.</summary>
    Lerp = 0,

    /// <summary>Round, for rotations.</summary>
    Slerp = 1,

    /// <summary>By equal factors, for scales. Start and end must have the same signs.</summary>
    Gerp = 2,
}
