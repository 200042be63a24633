using System.Numerics;
using System.Runtime.CompilerServices;
using Foundation.Curves;
using Foundation.Unmanaged;

namespace Foundation.Tweening;

public static class TweenPathUtility
{
    /// <summary>Starts a tween along a path. The context must leave its last slot free.</summary>
    /// <param name="setter">Is called with places of the path.</param>
    /// <param name="start">The share of the way at which the tween begins.</param>
    /// <param name="disposePathOnKill">With the end of the tween, however it comes.</param>
    public static TweenHandle JTPath(
        TweenPathData data, float duration, JTEase ease, ContextParams ctx, TweenSetter setter,
        float start = 0, float end = 1, bool disposePathOnKill = true,
        [CallerFilePath] string callerFilePath = "", [CallerLineNumber] int callerLineNumber = 0)
    {
        ctx.Context4 = setter;
        ctx.SetInternalRawData(data);
        var handle = TweenUtility.AnimateValue(
            new Vector4(start), new Vector4(end), duration, ease, ctx, ShowPlace, callerFilePath, callerLineNumber);
        if (!disposePathOnKill) return handle;

        var pathOnly = new ContextParams();
        pathOnly.SetInternalRawData(data);
        return handle.OnKilled(pathOnly, static (in c) => c.GetInternalRawData<TweenPathData>().Dispose());
    }

    /// <summary>A smooth way through the points.</summary>
    /// <param name="sampleCount">Of straight pieces, more or less.</param>
    /// <param name="tension">0 is the roundest way, 1 a straight one.</param>
    public static TweenPathData GetPathFromPoints(
        ReadOnlySpan<Vector3> points, int sampleCount, TweenPathDurationMode durationMode = TweenPathDurationMode.DistanceBased,
        SampleDistributionMode sampleDistributionMode = SampleDistributionMode.TreatEqual, float tension = 0)
    {
        using var samples = CatmullRom.GenerateSamples(
            points, sampleCount, Allocator.Temp, false, sampleDistributionMode, tension);
        return new TweenPathData(samples.AsSpan(), durationMode);
    }

    /// <summary>As <see cref="GetBentPath"/>, but for a constant speed.</summary>
    public static TweenPathData GetSampledBentPath(
        Vector3 a, Vector3 b, float curveStrength, bool normalizeBend = false, bool randomizeCurveDirection = false,
        TweenPathDurationMode durationMode = TweenPathDurationMode.DistanceBased,
        SampleDistributionMode sampleDistributionMode = SampleDistributionMode.TreatEqual)
    {
        var path = GetBentPath(a, b, curveStrength, normalizeBend, randomizeCurveDirection);
        return GetPathFromPoints([path.P0, path.P1, path.P2], sampleCount: 32, durationMode, sampleDistributionMode);
    }

    /// <summary>A curve from a to b that leaves the straight line to the right, or left if the strength is negative.</summary>
    /// <param name="normalizeBend">The same bend for near and far ends; otherwise it grows with the distance.</param>
    /// <param name="randomizeCurveDirection">To either side by chance.</param>
    public static SimpleTweenPathData GetBentPath(
        Vector3 a, Vector3 b, float curveStrength, bool normalizeBend = false, bool randomizeCurveDirection = false)
    {
        var direction = b - a;
        if (normalizeBend) direction = direction.Length() > 1e-5f ? Vector3.Normalize(direction) : Vector3.Zero;
        bool isMirrored = randomizeCurveDirection && RandomCache.Next() <= 0.5f;
        var side = Vector3.Cross(direction, isMirrored ? -Vector3.UnitZ : Vector3.UnitZ);
        return new SimpleTweenPathData(a, (a + b) / 2 + side * (curveStrength / 2), b);
    }

    static void ShowPlace(in ContextParams context, in NativeTweenData data, Vector4 previous, Vector4 current)
    {
        var path = context.GetInternalRawData<TweenPathData>();
        var setter = (TweenSetter)context.Context4!;
        setter(context, data, new Vector4(path.Evaluate(previous.X), 1), new Vector4(path.Evaluate(current.X), 1));
    }
}

public enum TweenPathDurationMode
{
    /// <summary>The same speed all along the path.</summary>
    DistanceBased = 0,

    /// <summary>The same time from each point to the next.</summary>
    TreatEqual = 1,
}
