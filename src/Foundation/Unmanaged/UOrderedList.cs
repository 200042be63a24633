namespace Foundation.Unmanaged;

/// <summary>A <see cref="UList{T}"/> that stays sorted. Copies share it, and one owner disposes of it.</summary>
public readonly struct UOrderedList<T, TComparer>(int capacity, Allocator allocator, TComparer comparer = default) : IDisposable
    where T : unmanaged where TComparer : struct, IComparer<T>
{
    readonly UList<T> m_list = new(capacity, allocator);

    public bool IsValid => m_list.IsValid;

    public int Count => m_list.Count;

    public T this[int index] => m_list[index];

    public ReadOnlySpan<T> AsSpan() => m_list.AsSpan();

    public Span<T>.Enumerator GetEnumerator() => m_list.GetEnumerator();

    public void Add(in T item)
    {
        int index = BinarySearch(item);
        m_list.Insert(index < 0 ? ~index : index, item);
    }

    public void AddRange(ReadOnlySpan<T> items)
    {
        m_list.AddRange(items);
        m_list.AsSpan().Sort(comparer);
    }

    /// <returns>The index of an equal item, or the complement of the one where it would be inserted.</returns>
    public int BinarySearch(in T item) => AsSpan().BinarySearch(item, comparer);

    /// <summary>Finds an item by the key that puts the items into this order.</summary>
    /// <returns>The first item with the key, or a default one.</returns>
    public T FindBySortedArg<TKey>(TKey key, Func<T, TKey> selector) where TKey : IComparable<TKey>
    {
        int index = AsSpan().BinarySearchMin(key, selector);
        return index < 0 ? default : this[index];
    }

    /// <summary>Finds an equal item, not only one that counts the same in this order.</summary>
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

    public void Dispose() => m_list.Dispose();

    /// <summary>What is in both lists; of repeated items, as many as both have.</summary>
    public UOrderedList<T, TComparer> Intersect(UOrderedList<T, TComparer> other, Allocator allocator)
    {
        var result = new UOrderedList<T, TComparer>(Math.Min(Count, other.Count), allocator, comparer);
        for (int i = 0, j = 0; i < Count && j < other.Count;)
        {
            int order = comparer.Compare(this[i], other[j]);
            if (order == 0) result.m_list.Add(this[i]);
            if (order <= 0) i++;
            if (order >= 0) j++;
        }

        return result;
    }

    /// <summary>All items of both lists, repeated ones too.</summary>
    public UOrderedList<T, TComparer> Union(UOrderedList<T, TComparer> other, Allocator allocator)
    {
        var result = new UOrderedList<T, TComparer>(Count + other.Count, allocator, comparer);
        result.m_list.AddRange(AsSpan());
        result.AddRange(other.AsSpan());
        return result;
    }
}
