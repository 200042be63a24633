namespace Engine.Drawing;

/// <summary>Some of a mesh's vertex attributes in a buffer of their own, so that they can be updated separately.</summary>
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
