/*
 * Groups four descriptors into one part, which nests like any other. GetInfo gives an upper bound
 * for the size, Prepare stores the real offsets in the items, and CopyTo uses those offsets in
 * both blocks.
 */
namespace Foundation.Unmanaged;

/// <summary>Four parts that follow each other and count as one.</summary>
public unsafe struct L_Union<T1, T2, T3, T4>(T1 item1, T2 item2, T3 item3, T4 item4)
    : IMemoryLayoutDescriptor<L_Union<T1, T2, T3, T4>>
    where T1 : unmanaged, IMemoryLayoutDescriptor<T1>
    where T2 : unmanaged, IMemoryLayoutDescriptor<T2>
    where T3 : unmanaged, IMemoryLayoutDescriptor<T3>
    where T4 : unmanaged, IMemoryLayoutDescriptor<T4>
{
    /// <summary>
    /// The items are fields because PrepareAligned takes each by reference to store its offset.
    /// </summary>
    public T1 Item1 = item1;
    public T2 Item2 = item2;
    public T3 Item3 = item3;
    public T4 Item4 = item4;

    public readonly void GetInfo(out int size, out int alignment)
    {
        Item1.GetInfo(out size, out alignment);
        Item2.MeasureAfter(ref size, ref alignment);
        Item3.MeasureAfter(ref size, ref alignment);
        Item4.MeasureAfter(ref size, ref alignment);
    }

    public void Prepare(ref int offset)
    {
        // Each call starts where the last one ended: sizes 1, 4, 2 and 8, aligned likewise, go
        // from offset 0 to 0, 4, 8 and 16.
        Item1.PrepareAligned(ref offset);
        Item2.PrepareAligned(ref offset);
        Item3.PrepareAligned(ref offset);
        Item4.PrepareAligned(ref offset);
    }

    public readonly void CopyTo(in L_Union<T1, T2, T3, T4> newDescriptor, byte* newMem, byte* mem)
    {
        Item1.CopyTo(newDescriptor.Item1, newMem, mem);
        Item2.CopyTo(newDescriptor.Item2, newMem, mem);
        Item3.CopyTo(newDescriptor.Item3, newMem, mem);
        Item4.CopyTo(newDescriptor.Item4, newMem, mem);
    }
}
