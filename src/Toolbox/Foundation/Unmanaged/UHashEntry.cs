namespace Foundation.Unmanaged;

/// <summary>A hash table entry: key, value and the link to the next entry of its bucket.</summary>
public struct UHashEntry<TKey, TValue> where TKey : unmanaged where TValue : unmanaged
{
    public TValue Value;

    /// <summary>The key's hash, never negative. Keys are compared only if their hashes match.</summary>
    internal int Hash;

    /// <summary>
    /// The next entry of the same chain, plus one; 0 at its end. In a free entry, the bitwise complement of the free list's link.
    /// </summary>
    internal int Next;

    public TKey Key { get; internal set; }
}
