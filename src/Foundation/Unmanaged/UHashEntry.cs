namespace Foundation.Unmanaged;

/// <summary>A key with its value, and the link of the chain in which it is found.</summary>
public struct UHashEntry<TKey, TValue> where TKey : unmanaged where TValue : unmanaged
{
    public TValue Value;

    /// <summary>Of the key, never negative. Keys are compared only where it is the same.</summary>
    internal int Hash;

    /// <summary>The next entry of the same chain, plus one; 0 at its end. Of a free entry, the complement.</summary>
    internal int Next;

    public TKey Key { get; internal set; }
}
