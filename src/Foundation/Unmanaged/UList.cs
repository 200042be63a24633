namespace Foundation.Unmanaged;

/// <summary>An <see cref="UnsafeList{T}"/> that copies share. One owner disposes of it.</summary>
public readonly struct UList<T> : IDisposable where T : unmanaged
{
    readonly SharedContainer<UnsafeList<T>> m_list;

    public UList(int capacity, Allocator allocator) => m_list = new(new UnsafeList<T>(capacity, allocator), allocator);

    public UList(ReadOnlySpan<T> items, Allocator allocator) => m_list = new(new UnsafeList<T>(items, allocator), allocator);

    /// <summary>Adopts the <see cref="UnderlyingMemoryHandle"/> of a list of the same type.</summary>
    public UList(MemoryHandle handle) => m_list = new(handle);

    /// <summary>A new temporary list on each call, freed at the end of the frame.</summary>
    public static UList<T> TempEmpty => new(1, Allocator.Temp);

    public MemoryHandle UnderlyingMemoryHandle => m_list.Handle;

    public bool IsValid => m_list.IsValid;

    public Allocator Allocator => m_list.Allocator;

    public int Count => m_list.Value.Count;

    public int Capacity => m_list.Value.Capacity;

    public ref T this[int index] => ref m_list.Value[index];

    /// <inheritdoc cref="UnsafeList{T}.AsSpan()"/>
    public Span<T> AsSpan() => m_list.Value.AsSpan();

    /// <inheritdoc cref="UnsafeList{T}.AsSpan(int)"/>
    public Span<T> AsSpan(int initializeCount) => m_list.Value.AsSpan(initializeCount);

    public Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    public void Add(in T item) => m_list.Value.Add(item);

    public void Insert(int index, in T item) => m_list.Value.Insert(index, item);

    /// <inheritdoc cref="UnsafeList{T}.AddRange"/>
    public void AddRange(ReadOnlySpan<T> items) => m_list.Value.AddRange(items);

    public void RemoveAt(int index) => m_list.Value.RemoveAt(index);

    public void RemoveRange(int index, int count) => m_list.Value.RemoveRange(index, count);

    /// <inheritdoc cref="UnsafeList{T}.RemoveAtSwapBack"/>
    public void RemoveAtSwapBack(int index) => m_list.Value.RemoveAtSwapBack(index);

    public void EnsureCapacity(int capacity) => m_list.Value.EnsureCapacity(capacity);

    /// <inheritdoc cref="UnsafeList{T}.EnsureCapacityForAddition"/>
    public bool EnsureCapacityForAddition(int addition) => m_list.Value.EnsureCapacityForAddition(addition);

    /// <summary>An independent list with the same values and capacity.</summary>
    public UList<T> Clone(Allocator allocator)
    {
        var clone = new UList<T>(Capacity, allocator);
        clone.AddRange(AsSpan());
        return clone;
    }

    /// <summary>Leaves zeros where the values were.</summary>
    public void Clear()
    {
        m_list.Value.AsSpan(Capacity).Clear();
        m_list.Value.Clear();
    }

    public void ThrowIfInvalid() => Guard.IsValid<T>(IsValid, nameof(UList<>));

    public void Dispose() => m_list.Dispose<T>(nameof(UList<>));
}
