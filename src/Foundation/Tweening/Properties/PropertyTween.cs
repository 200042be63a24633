/*
 * Starts tweens through TweenManager.Instance.Add and ties each to its target with BindLifetime.
 * Setters can be static lambdas that capture nothing, since they get their object back from the
 * context through Target.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Objects;

namespace Foundation.Tweening;

/// <summary>
/// Shared code of property tweens: the target is passed as the first context object, and the tween ends when it is destroyed.
/// </summary>
static class PropertyTween
{
    public static TweenHandle Start(
        EngineObject target, Vector4 from, Vector4 to, float duration, JTEase ease, TweenSetter setter,
        JTInterpolation interpolation = JTInterpolation.Lerp,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0) =>
        Start(target, new ContextParams(target), from, to, duration, ease, setter, interpolation,
            callerFilePath, callerLineNumber);

    /// <summary>
    /// For setters that need more than the target. The context must already hold the object they
    /// read back; target itself serves here only for the lifetime.
    /// </summary>
    public static TweenHandle Start(
        EngineObject target, in ContextParams context, Vector4 from, Vector4 to, float duration, JTEase ease, TweenSetter setter,
        JTInterpolation interpolation = JTInterpolation.Lerp,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0) =>
        TweenManager.Instance.Add(from, to, duration, ease, interpolation, context, setter, false,
                callerFilePath, callerLineNumber)
            .BindLifetime(target);

    /// <summary>
    /// The cast is checked only when the setter runs, so T must match what was put first.
    /// </summary>
    public static T Target<T>(this in ContextParams context) where T : EngineObject => (T)context.Context1!;
}
