namespace Foundation.Tweening;

public enum TweenPathDurationMode
{
    /// <summary>The same speed all along the path.</summary>
    DistanceBased = 0,

    /// <summary>The same time from each point to the next.</summary>
    TreatEqual = 1,
}
