/*
 * Keeps a free list's struct in native memory and forwards calls to it, so copies of this type
 * hold only a handle and see each other's changes. The forwarding goes through m_list.Value, which
 * looks the handle up anew on each use and throws UnmanagedMemoryException once the list is
 * disposed of. Add ties the index and version of the new entry to this list in an accessor.
 */
namespace Foundation.Unmanaged;

/// <summary>An <see cref="UnsafeFreeList{T}"/> that copies share. One owner disposes of it.</summary>
public readonly struct UFreeList<T> : IDisposable where T : unmanaged
{
    readonly SharedContainer<UnsafeFreeList<T>> m_list;

    public UFreeList(int capacity, Allocator allocator) => m_list = new(new UnsafeFreeList<T>(capacity, allocator), allocator);

    UFreeList(SharedContainer<UnsafeFreeList<T>> list) => m_list = list;

    /// <summary>Adopts the <see cref="UnderlyingMemoryHandle"/> of a list of the same type.</summary>
    public UFreeList(MemoryHandle handle) => m_list = new(handle);

    public MemoryHandle UnderlyingMemoryHandle => m_list.Handle;

    public Allocator Allocator => m_list.Allocator;

    public bool IsValid => m_list.IsValid;

    public int Count => m_list.Value.Count;

    public int Capacity => m_list.Value.Capacity;

    public ref T this[int index] => ref m_list.Value[index];

    /// <inheritdoc cref="UnsafeFreeList{T}.this[int, int]"/>
    public ref T this[int index, int version] => ref m_list.Value[index, version];

    public UFreeListAccessor<T> Add(in T value)
    {
        m_list.Value.Add(value, out int index, out int version);
        return new UFreeListAccessor<T>(this, index, version);
    }

    /// <summary>
    /// Takes no version, so a holder of a stored index checks IsEntryValid first, as
    /// UFreeListAccessor does.
    /// </summary>
    public void RemoveAt(int index) => m_list.Value.RemoveAt(index);

    public void RemoveAt(int index, out T value) => m_list.Value.RemoveAt(index, out value);

    /// <inheritdoc cref="UnsafeFreeList{T}.GetVersion"/>
    public int GetVersion(int index) => m_list.Value.GetVersion(index);

    /// <summary>
    /// Throws on a disposed list, which is why UFreeListAccessor tests the list's IsValid before
    /// calling this.
    /// </summary>
    public bool IsEntryValid(int index, int version) => m_list.Value.IsEntryValid(index, version);

    /// <inheritdoc cref="UnsafeFreeList{T}.Clone"/>
    public UFreeList<T> Clone(Allocator allocator) =>
        new(new SharedContainer<UnsafeFreeList<T>>(m_list.Value.Clone(allocator), allocator));

    public void Clear() => m_list.Value.Clear();

    public void Dispose() => m_list.Dispose<T>(nameof(UFreeList<>));

    /// <inheritdoc cref="UnsafeFreeList{T}.GetEnumerator"/>
    public UnsafeFreeList<T>.Enumerator GetEnumerator() => m_list.Value.GetEnumerator();
}
