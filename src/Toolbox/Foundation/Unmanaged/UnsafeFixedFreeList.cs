namespace Foundation.Unmanaged;

/// <summary>
/// An <see cref="UnsafeFreeList{T}"/> that never grows. So its values never move, and handles reach them without the list.
/// </summary>
public unsafe struct UnsafeFixedFreeList<T>(int capacity, Allocator allocator) : IDisposable where T : unmanaged
{
    readonly int m_capacity = capacity;
    UnsafeFreeList<T> m_list = new(capacity, allocator);

    public readonly int Count => m_list.Count;

    public FixedFreeListHandle<T> Add(in T value)
    {
        if (Count >= m_capacity) throw new InvalidOperationException($"Cannot add more than {Count} items to the list");
        m_list.Add(value, out int index, out int version);
        return new FixedFreeListHandle<T>(m_list.SlotAt(index), index, version);
    }

    public void Remove(in FixedFreeListHandle<T> handle)
    {
        if (!m_list.IsEntryValid(handle.Index, handle.Version)) throw new InvalidOperationException("Handle is invalid");
        m_list.RemoveAt(handle.Index);
    }

    public void Clear() => m_list.Clear();

    /// <summary>Afterwards its handles must not be used, not even to check their validity.</summary>
    public void Dispose() => m_list.Dispose();
}
