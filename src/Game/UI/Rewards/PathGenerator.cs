using System.Numerics;
using Foundation.Unmanaged;

namespace Core.UI;

/// <summary>The curved paths that rewards fly along.</summary>
public static class PathGenerator
{
    const float ShortestDirection = 1e-5f;
    const int AxisPathPieces = 64;

    /// <summary>
    /// A cubic curve that leaves towards <paramref name="startDetour"/> and swings sideways, about <paramref name="crossDir"/>,
    /// on its way to the end. The caller disposes the result.
    /// </summary>
    public static UList<Vector3> GeneratePathBezier(
        Vector3 start, Vector3 startDetour, Vector3 end, float detourDistance, Vector3 crossDir,
        Allocator allocator = Allocator.Temp, int sampleCount = 64, float midPoint = 0.5f)
    {
        var back = startDetour - end;
        var direction = back.Length() > ShortestDirection ? Vector3.Normalize(back) : Vector3.Zero;
        var middle = end + back * midPoint + Vector3.Cross(crossDir, direction) * detourDistance;
        using var controls = new UList<Vector3>([start, startDetour, middle, end], allocator);
        return Bezier.GenerateSamples(controls, sampleCount, allocator);
    }

    /// <summary>Such a curve in the plane of a canvas, for a tween to follow at an even speed.</summary>
    public static TweenPathData GenerateTweenPath(Vector3 start, Vector3 startDetour, Vector3 end, float detourDistance)
    {
        using var samples = GeneratePathBezier(start, startDetour, end, detourDistance, Vector3.UnitZ);
        return new TweenPathData(samples.AsSpan(), TweenPathDurationMode.DistanceBased);
    }

    /// <summary>
    /// A path whose speed lies in its points: each axis has its own ease, and its own bow, which is widest halfway. For a linear tween.
    /// </summary>
    public static TweenPathData GenerateAxisPath(Vector3 start, Vector3 end, Vector2 bow, JTEase easeX, JTEase easeY)
    {
        Span<Vector3> points = stackalloc Vector3[AxisPathPieces + 1];
        for (int i = 0; i <= AxisPathPieces; i++)
        {
            float time = (float)i / AxisPathPieces;
            float x = JTNativeEaseFunctions.Evaluate(easeX, time), y = JTNativeEaseFunctions.Evaluate(easeY, time);
            points[i] = start + (end - start) * new Vector3(x, y, x) + new Vector3(bow * new Vector2(Parabola(x), Parabola(y)), 0);
        }

        return new TweenPathData(points, TweenPathDurationMode.TreatEqual);
    }

    static float Parabola(float t) => t is > 0 and < 1 ? 4 * t * (1 - t) : 0;
}
