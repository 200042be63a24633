namespace Foundation.Tweening;

/// <summary>
/// The easing of a tween. In starts slowly, Out ends slowly. Values beyond these name custom eases, which come from a
/// <see cref="CustomEaseAsset"/>.
/// </summary>
public enum JTEase
{
    Linear = 0,
    InQuad = 1,
    OutQuad = 2,
    InOutQuad = 3,
    InQuint = 4,
    OutQuint = 5,
    InOutQuint = 6,

    /// <summary>Draws back first.</summary>
    InBack = 7,

    /// <summary>Goes a little too far and comes back.</summary>
    OutBack = 8,
    InOutBack = 9,
    InElastic = 10,
    OutElastic = 11,
    InOutElastic = 12,
    InBounce = 13,
    OutBounce = 14,
    InOutBounce = 15,
    InSine = 16,
    OutSine = 17,
    InOutSine = 18,
    Pow_1_3 = 19,

    /// <summary>Goes to the end and back to the start.</summary>
    LoopBackQuad = 20,
    OutInQuad = 21,
    InExpo = 22,
    OutExpo = 23,
    InOutExpo = 24,
    OutInExpo = 25,
    OutInQuint = 26,
    SmoothStep = 27,
    InCubic = 28,
    OutCubic = 29,
    InOutCubic = 30,
}
