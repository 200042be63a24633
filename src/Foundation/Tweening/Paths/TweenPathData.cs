using System.Numerics;
using Foundation.Unmanaged;

namespace Foundation.Tweening;

/// <summary>A polyline in native memory. Its creator disposes of it.</summary>
public readonly struct TweenPathData : IDisposable
{
    readonly UArray<Vector4> m_points;

    /// <param name="points">Two at least. They are copied.</param>
    public TweenPathData(ReadOnlySpan<Vector3> points, TweenPathDurationMode durationMode)
    {
        ArgumentOutOfRangeException.ThrowIfLessThan(points.Length, 2);
        m_points = new UArray<Vector4>(points.Length, Allocator.Persistent);
        var copies = m_points.AsSpan();
        copies[0] = new Vector4(points[0], 0);
        for (int i = 1; i < points.Length; i++)
        {
            float length = durationMode == TweenPathDurationMode.TreatEqual ? 1 : Vector3.Distance(points[i - 1], points[i]);
            copies[i] = new Vector4(points[i], copies[i - 1].W + length);
        }
    }

    /// <summary>The points; w is the share of the path's length up to each.</summary>
    public ReadOnlySpan<Vector4> Path => m_points.AsSpan();

    public float TotalLength => m_points.AsSpan()[^1].W;

    /// <summary>The place after a share of the way. Before 0 and after 1 the path goes straight on.</summary>
    public Vector3 Evaluate(float t)
    {
        var points = m_points.AsSpan();
        float way = t * points[^1].W;
        int i = 1;
        while (i < points.Length - 1 && way >= points[i].W) i++;
        Vector4 from = points[i - 1], to = points[i];
        float length = to.W - from.W;
        return (length > 0 ? Vector4.Lerp(from, to, (way - from.W) / length) : from).AsVector3();
    }

    public void Dispose() => m_points.Dispose();
}
