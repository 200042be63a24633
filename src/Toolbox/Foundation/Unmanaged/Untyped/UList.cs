namespace Foundation.Unmanaged;

/// <summary>
/// A growing list of elements whose size is known only at run time. Copies share it, and one owner disposes of it. Where the type
/// is known, use <see cref="UList{T}"/>.
/// </summary>
/// <inheritdoc cref="UnmanagedMemory.Allocate" path="/param"/>
public readonly unsafe struct UList(int capacity, int stride, int align, Allocator allocator, int skipFrames = 0) : IDisposable
{
    readonly CompositeMemory<UListMemoryLayout> m_memory =
        new(new UListMemoryLayout(capacity, stride, align), allocator, skipFrames + 1);

    public bool IsValid => m_memory.IsValid;

    public int Count
    {
        get => CountRef;
        private set => CountRef = value;
    }

    public int Capacity => m_memory.Layout.Values.Length;

    public Span<byte> this[int index]
    {
        get
        {
            CheckIndex(index, Count);
            return Values[index];
        }
    }

    ref int CountRef => ref m_memory.Layout.Count.AsRef(m_memory.UnsafePointer);

    StrideSpan Values => m_memory.Layout.Values.AsSpan(m_memory.UnsafePointer);

    /// <summary>Valid until the list grows.</summary>
    public Span<byte> AsSpan() => Values.AsSpan()[..(Count * Values.Stride)];

    public Span<T> AsSpan<T>() where T : unmanaged => Values.AsSpan<T>()[..Count];

    public void Add(ReadOnlySpan<byte> item) => Insert(Count, item);

    public void Add<T>(in T item) where T : unmanaged => Insert(Count, item);

    /// <param name="index">Where the item is put.</param>
    /// <param name="item">Must have the element size, and must not point into this list.</param>
    public void Insert(int index, ReadOnlySpan<byte> item)
    {
        CheckLength(item);
        CheckIndex(index, Count + 1);
        EnsureCapacity(Count + 1);
        Count++;
        var rest = AsSpan()[(index * item.Length)..];
        rest[..^item.Length].CopyTo(rest[item.Length..]);
        item.CopyTo(rest);
    }

    public void Insert<T>(int index, T item) where T : unmanaged => Insert(index, new ReadOnlySpan<byte>(&item, sizeof(T)));

    public void RemoveAt(int index)
    {
        CheckIndex(index, Count);
        var rest = AsSpan()[(index * Values.Stride)..];
        rest[Values.Stride..].CopyTo(rest);
        Count--;
    }

    /// <summary>The last element takes the place of the removed one.</summary>
    public void RemoveAtSwapBack(int index)
    {
        this[Count - 1].CopyTo(this[index]);
        Count--;
    }

    public void EnsureCapacity(int capacity)
    {
        var values = m_memory.Layout.Values;
        if (values.Length < capacity)
            m_memory.Reinitialize(new UListMemoryLayout(Math.Max(capacity, 2 * values.Length), values.Stride, values.Align));
    }

    public void EnsureCapacityForAddition(int addition) => EnsureCapacity(Count + addition);

    /// <summary>Replaces the other list's contents with this one's.</summary>
    public void CopyTo(UList other)
    {
        if (other.Values.Stride != Values.Stride)
            throw new ArgumentException(
                $"Stride of list does not match stride of other list: {Values.Stride} != {other.Values.Stride}");
        other.EnsureCapacity(Count);
        other.Count = Count;
        AsSpan().CopyTo(other.AsSpan());
    }

    /// <summary>Searches a list that is sorted lexicographically by its elements' bytes.</summary>
    /// <returns>The first equal element, or the complement of the index where the item would be inserted.</returns>
    public int BinarySearch(ReadOnlySpan<byte> item) => BinarySearch(item, 0, Count - 1);

    /// <summary>Searches from one index to another, both included.</summary>
    /// <inheritdoc cref="BinarySearch(ReadOnlySpan{byte})"/>
    public int BinarySearch(ReadOnlySpan<byte> item, int low, int high)
    {
        int last = high;
        while (low <= high)
        {
            int middle = (low + high) / 2;
            if (this[middle].SequenceCompareTo(item) < 0) low = middle + 1;
            else high = middle - 1;
        }

        return low <= last && this[low].SequenceEqual(item) ? low : ~low;
    }

    public void Clear() => Count = 0;

    public void Dispose()
    {
        if (IsValid) m_memory.Dispose();
        else Log.Error("Cannot dispose invalid UList");
    }

    internal void CheckLength(ReadOnlySpan<byte> item)
    {
        if (item.Length != Values.Stride)
            throw new ArgumentException($"The item takes {item.Length} bytes, the elements take {Values.Stride}");
    }

    static void CheckIndex(int index, int length)
    {
        if ((uint)index >= (uint)length)
            throw new IndexOutOfRangeException($"Index {index} is out of range for UList of length {length}");
    }
}
