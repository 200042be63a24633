namespace Foundation.Unmanaged;

/// <summary>
/// A hash map of unmanaged keys and values in native memory. It caches its address, so a read needs no handle lookup. Copies go
/// stale when one grows or is disposed of: keep one, or use a <see cref="UHashMap{TKey, TValue, TComparer}"/>.
/// </summary>
/// <remarks>Capacities are the primes of <see cref="HashExtensions"/>; growing beyond the largest fails.</remarks>
public struct UnsafeHashMap<TKey, TValue, TComparer> : IDisposable
    where TKey : unmanaged where TValue : unmanaged where TComparer : unmanaged, IEqualityComparer<TKey>
{
    readonly TComparer m_comparer;
    CompositeMemory<HashTableLayout> m_memory;
    UnsafeSpan<int> m_buckets;
    UnsafeSpan<UHashEntry<TKey, TValue>> m_entries;

    /// <summary>Entries from here on were never used.</summary>
    int m_usedEntries;

    /// <summary>The entry that was freed last, plus one; 0 if there is none.</summary>
    int m_firstFree;

    public UnsafeHashMap(int capacity, Allocator allocator, TComparer comparer = default)
        : this(HashExtensions.GetLargerPrimeSize(capacity), comparer, allocator) { }

    internal UnsafeHashMap(int exactCapacity, TComparer comparer, Allocator allocator)
    {
        m_comparer = comparer;
        Adopt(new CompositeMemory<HashTableLayout>(LayoutFor(exactCapacity), allocator));
    }

    public int Count { get; private set; }

    public readonly int Capacity => m_entries.Length;

    public readonly bool IsValid => m_memory.IsValid;

    /// <summary>Getting the value of a key that isn't there fails.</summary>
    public TValue this[in TKey key]
    {
        readonly get => GetValueRef(key);
        set => Set(key, value);
    }

    public readonly bool ContainsKey(in TKey key) => FindEntry(key) >= 0;

    public readonly bool TryGetValue(in TKey key, out TValue value)
    {
        int index = FindEntry(key);
        value = index < 0 ? default : EntryAt(index).Value;
        return index >= 0;
    }

    /// <summary>Gets a pointer to the value if the key exists; valid until the map grows.</summary>
    public readonly unsafe bool TryGetValueRef(in TKey key, out TValue* value)
    {
        int index = FindEntry(key);
        value = index < 0 ? null : &m_entries.Ptr[index].Value;
        return index >= 0;
    }

    /// <summary>A reference to the value of an existing key; valid until the map grows.</summary>
    public readonly ref TValue GetValueRef(in TKey key)
    {
        int index = FindEntry(key);
        if (index < 0) throw new ArgumentException($"Key {key} not found");
        return ref EntryAt(index).Value;
    }

    /// <summary>A reference to the key's value; valid until the map grows. The value of an added key is zero.</summary>
    public ref TValue GetOrAdd(in TKey key, out bool added)
    {
        int index = FindEntry(key);
        added = index < 0;
        if (!added) return ref EntryAt(index).Value;
        var newKey = key; // it may lie in this map, which is about to move
        EnsureCapacityForAddition(1);
        return ref EntryAt(AddEntry(newKey)).Value;
    }

    /// <returns>True if the key is new, false if its value was replaced.</returns>
    public bool Set(in TKey key, TValue value)
    {
        GetOrAdd(key, out bool added) = value;
        return added;
    }

    /// <summary>Adds the value for a new key; for an existing key, stores the function's result for the current value.</summary>
    public void AddOrUpdate(in TKey key, in TValue value, Func<TValue, TValue> updateFunc)
    {
        var newValue = TryGetValue(key, out var present) ? updateFunc(present) : value;
        this[key] = newValue;
    }

    public bool Remove(in TKey key) => Remove(key, out _);

    public bool Remove(in TKey key, out TValue value)
    {
        value = default;
        if (Count == 0) return false;
        ref int link = ref FindLink(key);
        if (link == 0) return false;

        int index = link - 1;
        ref var entry = ref EntryAt(index);
        value = entry.Value;
        link = entry.Next;
        entry.Next = ~m_firstFree;
        m_firstFree = index + 1;
        Count--;
        return true;
    }

    /// <summary>Reserves capacity, so that adding that many keys doesn't reallocate. One entry always stays free.</summary>
    public void EnsureCapacityForAddition(int addition)
    {
        if (Count + addition >= Capacity) Grow(Capacity + addition);
    }

    /// <summary>An independent copy.</summary>
    public readonly UnsafeHashMap<TKey, TValue, TComparer> Clone(Allocator allocator)
    {
        var clone = this;
        clone.Adopt(m_memory.Clone(allocator));
        return clone;
    }

    public void Clear()
    {
        m_buckets.AsSpan().Clear();
        Count = m_usedEntries = m_firstFree = 0;
    }

    /// <summary>Does nothing for a map without memory.</summary>
    public void Dispose()
    {
        if (IsValid) m_memory.Dispose();
        this = default;
    }

    /// <summary>In the order in which keys were added, but a new key takes the place of the one removed last.</summary>
    public readonly Enumerator GetEnumerator() => new(m_entries.AsSpan()[..m_usedEntries]);

    /// <summary>A reference to the value in an entry from <see cref="FindEntry"/>; valid until the map grows.</summary>
    public readonly ref TValue GetValueRefInEntry(int entryIndex)
    {
        if ((uint)entryIndex >= (uint)m_usedEntries || EntryAt(entryIndex).Next < 0)
            throw new ArgumentException($"Entry {entryIndex} is not valid");
        return ref EntryAt(entryIndex).Value;
    }

    /// <returns>The key's entry, which stays the same until the key is removed or the map grows; -1 if it isn't there.</returns>
    public readonly int FindEntry(in TKey key) => Count == 0 ? -1 : FindLink(key) - 1;

    public ref struct Enumerator
    {
        readonly Span<UHashEntry<TKey, TValue>> m_entries;
        int m_index = -1;

        internal Enumerator(Span<UHashEntry<TKey, TValue>> entries) => m_entries = entries;

        public readonly ref UHashEntry<TKey, TValue> Current => ref m_entries[m_index];

        public bool MoveNext()
        {
            while (++m_index < m_entries.Length)
            {
                if (m_entries[m_index].Next >= 0) return true;
            }

            return false;
        }
    }

    /// <summary>The key must be new, and there must be a free entry.</summary>
    internal int AddEntry(in TKey key)
    {
        int index = m_firstFree - 1;
        if (index < 0) index = m_usedEntries++;
        else m_firstFree = ~EntryAt(index).Next;
        EntryAt(index) = new UHashEntry<TKey, TValue> { Key = key, Hash = HashOf(key) };
        Link(index);
        Count++;
        return index;
    }

    /// <summary>At least doubles the capacity. The entries are compacted and keep their order.</summary>
    internal void Grow(int leastCapacity)
    {
        m_memory.Reinitialize(LayoutFor(HashExtensions.GetLargerPrimeSize(Math.Max(leastCapacity, 2 * Capacity))));
        Adopt(m_memory);
        int kept = 0;
        foreach (var entry in this)
        {
            EntryAt(kept) = entry;
            Link(kept++);
        }

        (m_usedEntries, m_firstFree) = (kept, 0);
    }

    static HashTableLayout LayoutFor(int capacity) => new(L_Array.OfType<UHashEntry<TKey, TValue>>(capacity));

    unsafe void Adopt(CompositeMemory<HashTableLayout> memory)
    {
        m_memory = memory;
        m_buckets = memory.Layout.Buckets.AsSpan(memory.UnsafePointer).AsSpan<int>();
        m_entries = memory.Layout.Entries.AsSpan(memory.UnsafePointer).AsSpan<UHashEntry<TKey, TValue>>();
    }

    /// <summary>The bucket or entry's link that leads to the key; the end of its chain, which is 0, if it isn't there.</summary>
    readonly ref int FindLink(in TKey key)
    {
        int hash = HashOf(key);
        ref int link = ref BucketOf(hash);
        while (link > 0)
        {
            ref var entry = ref EntryAt(link - 1);
            if (entry.Hash == hash && m_comparer.Equals(entry.Key, key)) break;
            link = ref entry.Next;
        }

        return ref link;
    }

    readonly void Link(int index)
    {
        ref int first = ref BucketOf(EntryAt(index).Hash);
        EntryAt(index).Next = first;
        first = index + 1;
    }

    readonly int HashOf(in TKey key) => m_comparer.GetHashCode(key) & int.MaxValue;

    readonly ref int BucketOf(int hash) => ref m_buckets[hash % m_buckets.Length];

    /// <summary>Unchecked: the index must be that of an entry.</summary>
    readonly ref UHashEntry<TKey, TValue> EntryAt(int index) => ref m_entries[index];
}
