using System.Numerics;
using Foundation.Unmanaged;

namespace Core.UI;

/// <summary>Samples Bezier curves of any degree.</summary>
public static class Bezier
{
    /// <summary>
    /// Samples at even steps of the parameter; the last one is the curve's end. The caller disposes the result.
    /// </summary>
    public static UList<Vector3> GenerateSamples(UList<Vector3> targetList, int pointCount, Allocator allocator = Allocator.Temp)
    {
        var samples = new UList<Vector3>(pointCount + 1, allocator);
        var controls = targetList.AsSpan();
        if (controls.IsEmpty) return samples;
        for (int i = 0; i < pointCount - 1; i++) samples.Add(Evaluate(controls, (float)i / pointCount));
        samples.Add(controls[^1]);
        return samples;
    }

    /// <summary>De Casteljau's algorithm.</summary>
    static Vector3 Evaluate(ReadOnlySpan<Vector3> controls, float t)
    {
        Span<Vector3> points = stackalloc Vector3[controls.Length];
        controls.CopyTo(points);
        for (int count = points.Length - 1; count > 0; count--)
        {
            for (int i = 0; i < count; i++) points[i] += (points[i + 1] - points[i]) * t;
        }

        return points[0];
    }
}
