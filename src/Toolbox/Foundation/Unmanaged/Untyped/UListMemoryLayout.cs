/*
 * Lays out a list's memory as an element count followed by the array of its elements.
 */
namespace Foundation.Unmanaged;

unsafe struct UListMemoryLayout(int capacity, int stride, int align) : IMemoryLayout<UListMemoryLayout>
{
    public L_Value<int> Count;
    public L_Array Values = new(Math.Max(capacity, 1), stride, align);

    public void PopulateBuilder(ref MemoryBuilder builder)
    {
        builder.Add(ref Count);
        builder.Add(ref Values);
    }

    public readonly void CopyTo(in UListMemoryLayout newLayout, byte* newMem, byte* mem)
    {
        Count.CopyTo(newLayout.Count, newMem, mem);
        Values.CopyTo(newLayout.Values, newMem, mem);
    }

    /// <summary>
    /// The values are added to the builder last, so their end is the end of the whole block.
    /// </summary>
    public readonly int GetTotalSize() => Values.EndOffset;
}
