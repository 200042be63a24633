using System.Numerics;

namespace Foundation.Rendering;

/// <summary>Transforms many points by a matrix, perspective included, on all cores.</summary>
public sealed class VertexTransformJob() : ParallelLoop(batchSize: 512)
{
    ReadOnlyMemory<Vector3> m_src;
    Memory<Vector3> m_dst;
    Matrix4x4 m_matrix;

    /// <summary>The result is there after <see cref="ParallelLoop.Complete"/>.</summary>
    /// <param name="dst">At least as long as the source, and either the same memory or none of it.</param>
    public void Schedule(ReadOnlyMemory<Vector3> src, in Matrix4x4 matrix, Memory<Vector3> dst)
    {
        if (dst.Length < src.Length)
            throw new ArgumentException($"There is room for {dst.Length} of {src.Length} points.", nameof(dst));
        (m_src, m_matrix, m_dst) = (src, matrix, dst);
        Schedule(src.Length);
    }

    protected override void Run(Range items)
    {
        var src = m_src.Span[items];
        var dst = m_dst.Span[items];
        for (int i = 0; i < src.Length; i++)
        {
            var point = Vector4.Transform(new Vector4(src[i], 1), m_matrix);
            dst[i] = new Vector3(point.X, point.Y, point.Z) / point.W;
        }
    }
}
