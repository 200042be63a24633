using System.Numerics;
using System.Runtime.CompilerServices;
using Engine.Maths;

namespace Foundation.Tweening;

public static class TweenShakeUtility
{
    /// <summary>Starts a shake between two extremes. The context must leave its last slot free.</summary>
    /// <param name="period">Seconds that one swing takes at a constant frequency.</param>
    /// <param name="setter">Is called with the shaken value; its first previous value is the rest between the extremes.</param>
    public static TweenHandle JTShake(
        Vector4 p0, Vector4 p1, float period, float duration,
        JTEase frequencyEase, JTEase strengthEase, JTInterpolation interpolation,
        ContextParams ctx, TweenSetter setter, float randomization,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0)
    {
        uint seed = (uint)Rng.Shared.Below(int.MaxValue);
        ctx.SetInternalRawData(
            new TweenShakeData(p0, p1, randomization, duration / period, frequencyEase, strengthEase, interpolation, seed));
        ctx.Context4 = setter;
        return TweenUtility.AnimateValue(
            Vector4.Zero, Vector4.One, duration, JTEase.Linear, ctx,
            static (in c, in data, previous, current) =>
            {
                var shake = c.GetInternalRawData<TweenShakeData>();
                ((TweenSetter)c.Context4!)(c, data, shake.Evaluate(previous.X), shake.Evaluate(current.X));
            },
            callerFilePath, callerLineNumber);
    }

    /// <inheritdoc cref="JTShake"/>
    /// <param name="strength">How far to either side of the origin.</param>
    public static TweenHandle JTShakeAround(
        Vector4 origin, Vector4 strength, float period, float duration, JTEase frequencyEase, JTEase strengthEase,
        JTInterpolation interpolation, in ContextParams ctx, TweenSetter setter, float randomization,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0) =>
        JTShake(origin - strength, origin + strength, period, duration, frequencyEase, strengthEase, interpolation, ctx, setter,
            randomization, callerFilePath, callerLineNumber);
}
