using System.Numerics;
using System.Runtime.CompilerServices;

namespace Foundation.Tweening;

public static class TweenUtility
{
    /// <summary>For whatever has no operation of its own. The tween ends with nobody but itself.</summary>
    public static TweenHandle AnimateValue(
        Vector4 from, Vector4 to, float duration, JTEase ease, in ContextParams ctx, TweenSetter setter,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0) =>
        TweenManager.Instance.Add(from, to, duration, ease, JTInterpolation.Lerp, ctx, setter, false,
            callerFilePath, callerLineNumber);
}
