namespace Engine.Drawing;

/// <summary>A vertex stream with one struct per vertex. Its attributes map the struct's fields to shader inputs.</summary>
public sealed class VertexStream<T>(params VertexAttribute[] attributes) : VertexStream(attributes) where T : unmanaged
{
    T[] m_items = [];
    int m_count;
    int m_firstChanged = int.MaxValue;
    int m_lastChanged = -1;
    bool m_countChanged = true;

    public override int Count => m_count;

    public ReadOnlySpan<T> Items => m_items.AsSpan(0, m_count);

    internal override unsafe int ElementSize => sizeof(T);

    /// <summary>Replaces everything.</summary>
    public void Set(ReadOnlySpan<T> items)
    {
        Resize(items.Length);
        items.CopyTo(Edit(0, items.Length));
    }

    /// <summary>Changes the number of vertices; those that remain keep their values.</summary>
    public void Resize(int count)
    {
        if (count > m_items.Length) Array.Resize(ref m_items, Math.Max(count, m_items.Length * 3 / 2));
        if (count == m_count) return;
        m_count = count;
        m_countChanged = true;
    }

    /// <summary>A part to write into. Only parts asked for here reach the graphics card.</summary>
    public Span<T> Edit(int first, int count)
    {
        if (count > 0)
        {
            m_firstChanged = Math.Min(m_firstChanged, first);
            m_lastChanged = Math.Max(m_lastChanged, first + count - 1);
        }

        return m_items.AsSpan(0, m_count).Slice(first, count);
    }

    internal override void Upload(GpuBuffer buffer)
    {
        if (m_countChanged) buffer.Fill(Items);
        else if (m_lastChanged >= m_firstChanged) buffer.Write(m_firstChanged, Items[m_firstChanged..(m_lastChanged + 1)]);
        m_countChanged = false;
        m_firstChanged = int.MaxValue;
        m_lastChanged = -1;
    }

    internal override void Forget() => m_countChanged = true;
}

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
