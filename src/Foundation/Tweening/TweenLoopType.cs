namespace Foundation.Tweening;

/// <summary>What a tween does at its end while it has repetitions left.</summary>
public enum TweenLoopType
{
    None = 0,
    Restart = 1,

    /// <summary>Plays every other time backwards.</summary>
    Yoyo = 2,
}
