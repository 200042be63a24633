namespace Foundation.Unmanaged;

/// <summary>The map's memory and its bucket chains.</summary>
public partial struct UnsafeHashMap<TKey, TValue, TComparer>
{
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
