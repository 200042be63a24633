namespace Foundation.Unmanaged;

/// <summary>A <see cref="UList{T}"/> that stays sorted. Copies share it, and one owner disposes of it.</summary>
public readonly struct UOrderedList<T, TComparer>(int capacity, Allocator allocator, TComparer comparer = default) : IDisposable
    where T : unmanaged where TComparer : struct, IComparer<T>
{
    /// <summary>From this ratio of two lists' lengths on, searching the longer one is quicker than walking through it.</summary>
    const int BinaryIntersectRatio = 16;

    readonly UList<T> m_list = new(capacity, allocator);

    public bool IsValid => m_list.IsValid;

    public int Count => m_list.Count;

    /// <summary>Setting sorts nothing: the caller keeps the order, or binary searches fail.</summary>
    public T this[int index]
    {
        get => m_list[index];
        set => m_list[index] = value;
    }

    public ReadOnlySpan<T> AsSpan() => m_list.AsSpan();

    public Span<T>.Enumerator GetEnumerator() => m_list.GetEnumerator();

    public void Add(in T item)
    {
        ThrowIfInvalid();
        int index = BinarySearch(item);
        m_list.Insert(index < 0 ? ~index : index, item);
    }

    /// <summary>Inserts at a given index; the order isn't checked.</summary>
    public void Insert(int index, in T item) => m_list.Insert(index, item);

    public void AddRange(ReadOnlySpan<T> items)
    {
        ThrowIfInvalid();
        m_list.AddRange(items);
        m_list.AsSpan().SortWith(comparer);
    }

    /// <returns>The index of an equal item, or the complement of the one where it would be inserted.</returns>
    public int BinarySearch(in T item) => AsSpan().BinarySearch(item, comparer);

    /// <summary>Searches from one index to another, both included.</summary>
    /// <inheritdoc cref="BinarySearch(in T)"/>
    public int BinarySearch(in T item, int low, int high) => AsSpan().BinarySearch(item, comparer, low, high);

    /// <inheritdoc cref="SpanExtensions.BinarySearchMin{T, TKey}"/>
    public int BinarySearch<TKey>(TKey key, Func<T, TKey> selector) where TKey : IComparable<TKey> =>
        AsSpan().BinarySearchMin(key, selector);

    /// <summary>Whether an item compares as equal in this order; it need not be equal otherwise.</summary>
    public bool ContainsBinarySearch(in T item) => BinarySearch(item) >= 0;

    /// <summary>Finds an item by the key that the list is sorted by.</summary>
    /// <returns>The first item with the key, or a default one.</returns>
    public T FindBySortedArg<TKey>(TKey key, Func<T, TKey> selector) where TKey : IComparable<TKey>
    {
        ThrowIfInvalid();
        int index = BinarySearch(key, selector);
        return index < 0 ? default : this[index];
    }

    /// <summary>Finds an equal item, not only one that compares as equal in this order.</summary>
    public int IndexOf(in T item) => AsSpan().IndexOf(item, null);

    public bool Contains(in T item) => IndexOf(item) >= 0;

    public bool Remove(in T item)
    {
        int index = IndexOf(item);
        if (index >= 0) m_list.RemoveAt(index);
        return index >= 0;
    }

    public void RemoveAt(int index) => m_list.RemoveAt(index);

    public void Clear() => m_list.Clear();

    public void ThrowIfInvalid() => Guard.IsValid<T>(IsValid, nameof(UOrderedList<,>));

    public void Dispose()
    {
        if (Guard.MayDispose<T>(IsValid, nameof(UOrderedList<,>))) m_list.Dispose();
    }

    public UList<T> ToList(Allocator allocator) => new(AsSpan(), allocator);

    public UOrderedList<T, TComparer> Clone(Allocator allocator)
    {
        var clone = new UOrderedList<T, TComparer>(m_list.Capacity, allocator, comparer);
        clone.m_list.AddRange(AsSpan());
        return clone;
    }

    /// <summary>What is in both lists; of repeated items, as many as both have.</summary>
    public UOrderedList<T, TComparer> Intersect(UOrderedList<T, TComparer> other, Allocator allocator)
    {
        var result = new UOrderedList<T, TComparer>(Math.Min(Count, other.Count), allocator, comparer);
        Intersect(other, result);
        return result;
    }

    /// <summary>Adds what is in both lists to a third.</summary>
    public void Intersect(UOrderedList<T, TComparer> other, UOrderedList<T, TComparer> result)
    {
        bool isLopsided = Math.Max(Count, other.Count) >= (long)BinaryIntersectRatio * Math.Min(Count, other.Count);
        for (int i = 0, j = 0; i < Count && j < other.Count;)
        {
            int order = comparer.Compare(this[i], other[j]);
            if (order == 0)
            {
                result.Add(this[i++]);
                j++;
            }
            else if (order < 0) i = isLopsided ? SkipSmaller(other[j], i) : i + 1;
            else j = isLopsided ? other.SkipSmaller(this[i], j) : j + 1;
        }
    }

    /// <summary>All items of both lists, repeated ones too.</summary>
    public UOrderedList<T, TComparer> Union(UOrderedList<T, TComparer> other, Allocator allocator)
    {
        var result = new UOrderedList<T, TComparer>(Count + other.Count, allocator, comparer);
        Union(other, result);
        return result;
    }

    /// <summary>Adds all items of both lists to a third.</summary>
    public void Union(UOrderedList<T, TComparer> other, UOrderedList<T, TComparer> result)
    {
        result.m_list.AddRange(AsSpan());
        result.AddRange(other.AsSpan());
    }

    /// <summary>
    /// The index of the first item that isn't smaller than the given one. The item at the start index must be smaller.
    /// </summary>
    int SkipSmaller(in T item, int start)
    {
        int index = BinarySearch(item, start + 1, Count - 1);
        if (index < 0) return ~index;
        while (index > start + 1 && comparer.Compare(this[index - 1], item) == 0) index--;
        return index;
    }
}
