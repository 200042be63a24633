namespace Foundation.Unmanaged;

/// <summary>
/// A growing list of unmanaged values in native memory. It caches its address, so reading a value needs no handle lookup, but
/// copies go stale when one grows or is disposed of: keep one, or use a <see cref="UList{T}"/>.
/// </summary>
public unsafe struct UnsafeList<T> : IDisposable where T : unmanaged
{
    UnsafeArray<T> m_items;

    public UnsafeList(int capacity, Allocator allocator) => m_items = new(Math.Max(capacity, 1), allocator);

    public UnsafeList(ReadOnlySpan<T> items, Allocator allocator) : this(items.Length, allocator) => AddRange(items);

    public readonly T* Ptr => m_items.Ptr;

    public int Count { get; private set; }

    public readonly int Capacity => m_items.Length;

    public readonly bool IsValid => m_items.IsValid;

    public readonly ref T this[int index]
    {
        get
        {
            Guard.InRange<T>(index, Count, nameof(UnsafeList<>));
            return ref Ptr[index];
        }
    }

    /// <summary>Valid until the list grows, as are references to its values.</summary>
    public readonly Span<T> AsSpan() => new(Ptr, Count);

    /// <summary>Sets the count first. Added elements are zero, or what the list last held there.</summary>
    public Span<T> AsSpan(int initializeCount)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(initializeCount);
        EnsureCapacity(initializeCount);
        Count = initializeCount;
        return AsSpan();
    }

    public readonly Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    public void Add(in T item)
    {
        if (Count < Capacity) Ptr[Count++] = item;
        else Insert(Count, item);
    }

    /// <summary>Adds without checks; the caller must have reserved the capacity.</summary>
    public void AddNoResize(in T item) => Ptr[Count++] = item;

    public void Insert(int index, in T item)
    {
        Guard.InRange<T>(index, Count + 1, nameof(UnsafeList<>));
        var value = item; // it may lie in this list, which is about to move
        var items = AsSpan(Count + 1);
        items[index..^1].CopyTo(items[(index + 1)..]);
        items[index] = value;
    }

    /// <param name="items">May be values of this list.</param>
    public void AddRange(ReadOnlySpan<T> items)
    {
        int before = Count;
        bool areOwn = AsSpan().Overlaps(items, out int start);
        var grown = AsSpan(before + items.Length);
        // Growing has freed the memory that the list's own values lay in.
        if (areOwn) items = grown.Slice(start, items.Length);
        items.CopyTo(grown[before..]);
    }

    /// <summary>Replaces the contents by that many copies of a value.</summary>
    public void Fill(int count, in T item)
    {
        var value = item;
        AsSpan(count).Fill(value);
    }

    public void RemoveAt(int index)
    {
        Guard.InRange<T>(index, Count, nameof(UnsafeList<>));
        RemoveRange(index, 1);
    }

    public void RemoveRange(int index, int count)
    {
        var items = AsSpan();
        items[(index + count)..].CopyTo(items[index..]);
        Count -= count;
    }

    /// <summary>The last value takes the place of the removed one.</summary>
    public void RemoveAtSwapBack(int index)
    {
        this[index] = this[Count - 1];
        Count--;
    }

    public void EnsureCapacity(int capacity)
    {
        if (Capacity < capacity) m_items.Resize(Math.Max(capacity, 2 * Capacity));
    }

    /// <returns>Whether the list had to grow, which makes references to its values and its copies stale.</returns>
    public bool EnsureCapacityForAddition(int addition)
    {
        int before = Capacity;
        EnsureCapacity(Count + addition);
        return Capacity > before;
    }

    public readonly UList<T> ToList(Allocator allocator) => new(AsSpan(), allocator);

    public void Clear() => Count = 0;

    /// <summary>Does nothing for a list without memory.</summary>
    public void Dispose()
    {
        m_items.Dispose();
        Count = 0;
    }
}
