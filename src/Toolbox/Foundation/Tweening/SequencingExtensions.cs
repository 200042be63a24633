using System.Numerics;

namespace Foundation.Tweening;

/// <summary>Chains tweens one after another. Repetitions of the first are not waited for.</summary>
public static class SequencingExtensions
{
    /// <summary>Delays the next tween by the length of the one before, both having just been started.</summary>
    public static TweenHandle ContinueWith(this TweenHandle previous, TweenHandle next)
    {
        var tweens = TweenManager.Instance;
        tweens.SetDelay(next, tweens.GetTotalDuration(previous) + tweens.GetDelay(next));
        return next;
    }

    /// <summary>A tween that does nothing and ends that many seconds after one that has just been started.</summary>
    public static TweenHandle Wait(this TweenHandle handle, float seconds)
    {
        var tweens = TweenManager.Instance;
        float duration = tweens.GetTotalDuration(handle) + seconds;
        return tweens.Add(
            Vector4.Zero, Vector4.One, duration, JTEase.Linear, JTInterpolation.Lerp, default, static (in _, in _, _, _) => { });
    }
}
