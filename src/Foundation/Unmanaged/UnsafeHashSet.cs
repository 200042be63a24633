namespace Foundation.Unmanaged;

/// <summary>
/// Plain keys in native memory, each once. Copies go stale when one grows or is disposed of: keep one, or use a
/// <see cref="UHashSet{TKey, TComparer}"/>.
/// </summary>
public struct UnsafeHashSet<TKey, TComparer>(int capacity, Allocator allocator, TComparer comparer = default) : IDisposable
    where TKey : unmanaged where TComparer : unmanaged, IEqualityComparer<TKey>
{
    UnsafeHashMap<TKey, Nothing, TComparer> m_map = new(capacity, allocator, comparer);

    public readonly int Count => m_map.Count;

    public readonly int Capacity => m_map.Capacity;

    public readonly bool IsValid => m_map.IsValid;

    public readonly bool Contains(in TKey key) => m_map.ContainsKey(key);

    /// <returns>False if the key was there already.</returns>
    public bool Add(in TKey key)
    {
        m_map.GetOrAdd(key, out bool added);
        return added;
    }

    public void AddRange(ReadOnlySpan<TKey> keys)
    {
        foreach (ref readonly var key in keys) Add(key);
    }

    public bool Remove(in TKey key) => m_map.Remove(key);

    /// <summary>A copy of the keys in temporary memory.</summary>
    public readonly Span<TKey> AsSpan()
    {
        var keys = new UList<TKey>(Count, Allocator.Temp);
        foreach (var key in this) keys.Add(key);
        return keys.AsSpan();
    }

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.EnsureCapacityForAddition"/>
    public void EnsureCapacityForAddition(int addition) => m_map.EnsureCapacityForAddition(addition);

    /// <inheritdoc cref="UnsafeHashMap{TKey, TValue, TComparer}.Clone"/>
    public readonly UnsafeHashSet<TKey, TComparer> Clone(Allocator allocator) => this with { m_map = m_map.Clone(allocator) };

    /// <summary>Makes another set hold these keys and no others.</summary>
    public readonly void CopyTo(ref UnsafeHashSet<TKey, TComparer> other)
    {
        other.Clear();
        foreach (var key in this) other.Add(key);
    }

    public void Clear() => m_map.Clear();

    /// <summary>A set that holds no memory stays as it is.</summary>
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
