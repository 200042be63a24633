namespace Engine.Drawing;

/// <summary>Some attributes of a mesh's vertices, kept in memory of their own so they can change without the others.</summary>
public abstract class VertexStream(VertexAttribute[] attributes)
{
    /// <summary>The number of vertices.</summary>
    public abstract int Count { get; }

    internal VertexAttribute[] Attributes { get; } = attributes;

    internal abstract int ElementSize { get; }

    /// <summary>Writes what changed since the last call.</summary>
    internal abstract void Upload(GpuBuffer buffer);

    /// <summary>Makes the next upload write everything, into a new buffer.</summary>
    internal abstract void Forget();
}
