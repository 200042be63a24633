namespace Foundation.Unmanaged;

/// <summary>A key with its value, and the links of the chains in which keys are found.</summary>
public struct UHashEntry<TKey, TValue> where TKey : unmanaged where TValue : unmanaged
{
    public TValue Value;

    /// <summary>The first entry of the bucket that has this entry's number, plus one; 0 if the bucket is empty.</summary>
    internal int FirstOfBucket;

    /// <summary>The next entry of the same chain, plus one; 0 at its end. Of a free entry, the complement.</summary>
    internal int Next;

    public TKey Key { get; internal set; }
}
