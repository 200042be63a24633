namespace Foundation.Unmanaged;

/// <summary>
/// Stores elements whose size is known only at run time in stable, versioned slots. Copies share it, and one owner disposes of
/// it. Where the type is known, use <see cref="UFreeList{T}"/>.
/// </summary>
public readonly struct UFreeList(int capacity, int stride, int align, Allocator allocator) : IDisposable
{
    /// <summary>Tracks which slots are in use; its values mean nothing.</summary>
    readonly UFreeList<byte> m_places = new(capacity, allocator);

    readonly UList m_values = new(capacity, stride, align, allocator);

    public bool IsValid => m_places.IsValid;

    public int Count => m_places.Count;

    /// <inheritdoc cref="UnsafeFreeList{T}.this[int, int]"/>
    public Span<byte> this[int index, int version]
    {
        get
        {
            _ = m_places[index, version];
            return m_values[index];
        }
    }

    public void Add(ReadOnlySpan<byte> value, out int index, out int version)
    {
        m_values.CheckLength(value);
        var place = m_places.Add(0);
        (index, version) = (place.Index, place.Version);
        if (index == m_values.Count) m_values.Add(value);
        else value.CopyTo(m_values[index]);
    }

    public void RemoveAt(int index) => m_places.RemoveAt(index);

    public bool IsValidVersion(int index, int version) => m_places.IsEntryValid(index, version);

    public void Clear() => m_places.Clear();

    public void Dispose()
    {
        m_places.Dispose();
        m_values.Dispose();
    }
}
