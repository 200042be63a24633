using System.Numerics;
using System.Runtime.CompilerServices;

namespace Foundation.Tweening;

public static class TweenUtility
{
    /// <summary>Tweens an arbitrary value. The tween isn't bound to any object's lifetime.</summary>
    public static TweenHandle AnimateValue(
        Vector4 from, Vector4 to, float duration, JTEase ease, in ContextParams ctx, TweenSetter setter,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0) =>
        TweenManager.Instance.Add(from, to, duration, ease, JTInterpolation.Lerp, ctx, setter, false,
            callerFilePath, callerLineNumber);
}
