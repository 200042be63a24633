namespace Foundation.Collections;

/// <summary>A list of structs that are changed in place. References are valid until the next <see cref="Add"/>.</summary>
public sealed class RefList<T>(int capacity = 8)
{
    T[] m_items = new T[capacity];

    public int Count { get; private set; }

    public ref T this[int index]
    {
        get
        {
            if ((uint)index >= (uint)Count) throw new IndexOutOfRangeException($"Index {index} is out of range. Count: {Count}");
            return ref m_items[index];
        }
    }

    public Span<T> AsSpan() => m_items.AsSpan(0, Count);

    public ref T Add(T item)
    {
        if (Count == m_items.Length) Array.Resize(ref m_items, Math.Max(1, 2 * Count));
        m_items[Count] = item;
        return ref m_items[Count++];
    }

    /// <summary>Leaves the records where they are, for the next ones to overwrite.</summary>
    public void Clear() => Count = 0;
}
