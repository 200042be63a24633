namespace Foundation.Unmanaged;

/// <summary>
/// The memory layout of a native map or set: its entries, and a prime number of buckets, at least 1.5 per entry.
/// </summary>
unsafe struct HashTableLayout(L_Array entries) : IMemoryLayout<HashTableLayout>
{
    const float BucketsPerEntry = 1.5f;

    /// <summary>Each holds the index of the first entry of its chain, plus one; 0 if it is empty.</summary>
    public L_Array Buckets = L_Array.OfType<int>(HashExtensions.GetLargerPrimeSize(
        Math.Min((int)MathF.Ceiling(entries.Length * BucketsPerEntry), HashExtensions.LargestPrimeSize)));

    public L_Array Entries = entries;

    public void PopulateBuilder(ref MemoryBuilder builder)
    {
        builder.Add(ref Buckets);
        builder.Add(ref Entries);
    }

    /// <summary>Leaves the buckets empty, since the chains depend on their number.</summary>
    public readonly void CopyTo(in HashTableLayout newLayout, byte* newMem, byte* mem) =>
        Entries.CopyTo(newLayout.Entries, newMem, mem);

    public readonly int GetTotalSize() => Entries.EndOffset;
}
