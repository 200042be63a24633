using System.Numerics;
using Foundation.Unmanaged;

namespace Foundation.Curves;

/// <summary>A Catmull-Rom spline through given points.</summary>
public static class CatmullRom
{
    const int FewestSamples = 2;
    const int MostSamples = 100;

    /// <summary>A stretch stops this short of its ends, which belong to its neighbours, too.</summary>
    const float Margin = 0.001f;

    /// <param name="points">Two at least.</param>
    /// <param name="sampleCount">For the whole line, more or less.</param>
    /// <param name="tension">0 is the roundest line, 1 a straight one.</param>
    /// <returns>Points along the line, for the caller to dispose of.</returns>
    public static UList<Vector3> GenerateSamples(
        ReadOnlySpan<Vector3> points, int sampleCount, Allocator allocator, bool closed = false,
        SampleDistributionMode distributionMode = SampleDistributionMode.DistanceBased, float tension = 0)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(points.Length, 2);
        int segments = closed ? points.Length : points.Length - 1;
        int perSegment = sampleCount / segments;
        float samplesPerLength = segments * perSegment / LengthOf(points);
        var samples = new UList<Vector3>(segments * perSegment * 2, allocator);
        for (int i = 0; i < segments; i++)
        {
            Vector3 from = Point(points, i, closed), to = Point(points, i + 1, closed);
            int count = distributionMode == SampleDistributionMode.TreatEqual
                ? Math.Max(perSegment, FewestSamples)
                : Math.Clamp((int)MathF.Ceiling(Vector3.Distance(from, to) * samplesPerLength), FewestSamples, MostSamples);
            var startTangent = (1 - tension) / 2 * (to - Point(points, i - 1, closed));
            var endTangent = (1 - tension) / 2 * (Point(points, i + 2, closed) - from);

            // The last sample would nearly be the first one of the next stretch.
            int last = i == segments - 1 ? count : count - 1;
            for (int j = 0; j < last; j++)
                samples.Add(Interpolate(from, to, startTangent, endTangent, Margin + (1 - 2 * Margin) * j / (count - 1)));
        }

        return samples;
    }

    static Vector3 Interpolate(Vector3 from, Vector3 to, Vector3 startTangent, Vector3 endTangent, float t)
    {
        var way = to - from;
        return from
            + t * (startTangent + t * (3 * way - 2 * startTangent - endTangent + t * (startTangent - 2 * way + endTangent)));
    }

    /// <summary>An open line is extrapolated beyond its ends.</summary>
    static Vector3 Point(ReadOnlySpan<Vector3> points, int i, bool closed)
    {
        if (closed) return points[(i + points.Length) % points.Length];
        if (i < 0) return 2 * points[0] - points[1];
        return i < points.Length ? points[i] : 2 * points[^1] - points[^2];
    }

    static float LengthOf(ReadOnlySpan<Vector3> points)
    {
        float length = 0;
        for (int i = 1; i < points.Length; i++) length += Vector3.Distance(points[i - 1], points[i]);
        return length;
    }
}
