namespace Foundation.Unmanaged;

/// <summary>
/// A hash set of unmanaged keys in native memory. Copies go stale when one grows or is disposed of: keep one, or use a
/// <see cref="UHashSet{TKey, TComparer}"/>.
/// </summary>
public struct UnsafeHashSet<TKey, TComparer> : IDisposable
    where TKey : unmanaged where TComparer : unmanaged, IEqualityComparer<TKey>
{
    UnsafeHashMap<TKey, Nothing, TComparer> m_map;

    /// <param name="exactSize">Takes the capacity as it is, rather than the next prime.</param>
    public UnsafeHashSet(int capacity, Allocator allocator, TComparer comparer = default, bool exactSize = false) =>
        m_map = new(exactSize ? capacity : HashExtensions.GetLargerPrimeSize(capacity), comparer, allocator);

    /// <summary>Whether it grows only when a key doesn't fit, rather than before its last entry is taken.</summary>
    internal bool FillsUp { get; init; }

    public readonly int Count => m_map.Count;

    public readonly int Capacity => m_map.Capacity;

    public readonly bool IsValid => m_map.IsValid;

    public readonly bool Contains(in TKey key) => m_map.ContainsKey(key);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.FindEntry"/>
    public readonly int FindEntry(in TKey key) => m_map.FindEntry(key);

    /// <returns>False if the key was there already.</returns>
    public bool Add(in TKey key)
    {
        if (Contains(key)) return false;
        var added = key; // it may lie in this set, which is about to move
        EnsureCapacityForAddition(1);
        m_map.AddEntry(added);
        return true;
    }

    public void AddRange(ReadOnlySpan<TKey> keys)
    {
        EnsureCapacityForAddition(keys.Length);
        foreach (ref readonly var key in keys) Add(key);
    }

    public bool Remove(in TKey key) => m_map.Remove(key);

    /// <summary>A copy of the keys in temporary memory.</summary>
    public readonly Span<TKey> AsSpan()
    {
        var keys = new UArray<TKey>(Count, Allocator.Temp).AsSpan();
        AsSpan(keys);
        return keys;
    }

    /// <summary>Writes the keys to the start of the span.</summary>
    public readonly void AsSpan(Span<TKey> span)
    {
        int count = 0;
        foreach (var key in this) span[count++] = key;
    }

    /// <summary>Reserves capacity, so that adding that many keys doesn't reallocate.</summary>
    public void EnsureCapacityForAddition(int addition)
    {
        int needed = Count + addition + (FillsUp ? 0 : 1);
        if (needed > Capacity) m_map.Grow(needed);
    }

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.Clone"/>
    public readonly UnsafeHashSet<TKey, TComparer> Clone(Allocator allocator) => this with { m_map = m_map.Clone(allocator) };

    /// <summary>Replaces the other set's contents with these keys.</summary>
    public readonly void CopyTo(ref UnsafeHashSet<TKey, TComparer> other)
    {
        other.Clear();
        foreach (var key in this) other.Add(key);
    }

    public void Clear() => m_map.Clear();

    /// <summary>Does nothing for a set without memory.</summary>
    public void Dispose() => m_map.Dispose();

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.GetEnumerator"/>
    public readonly Enumerator GetEnumerator() => new(m_map.GetEnumerator());

    public ref struct Enumerator
    {
        UnsafeHashMap<TKey, Nothing, TComparer>.Enumerator m_entries;

        internal Enumerator(UnsafeHashMap<TKey, Nothing, TComparer>.Enumerator entries) => m_entries = entries;

        public readonly TKey Current => m_entries.Current.Key;

        public bool MoveNext() => m_entries.MoveNext();
    }

    internal readonly struct Nothing;
}
