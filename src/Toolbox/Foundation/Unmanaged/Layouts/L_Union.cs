/*
 * Nests two descriptors so that a layout can add them to a MemoryBuilder as a single part. GetInfo
 * measures them and Prepare assigns their offsets; CopyTo relies on both unions having been
 * prepared.
 */
namespace Foundation.Unmanaged;

/// <summary>Two parts that follow each other and count as one.</summary>
public unsafe struct L_Union<T1, T2>(T1 item1, T2 item2) : IMemoryLayoutDescriptor<L_Union<T1, T2>>
    where T1 : unmanaged, IMemoryLayoutDescriptor<T1>
    where T2 : unmanaged, IMemoryLayoutDescriptor<T2>
{
    public T1 Item1 = item1;
    public T2 Item2 = item2;

    public readonly void GetInfo(out int size, out int alignment)
    {
        Item1.GetInfo(out size, out alignment);
        // Reserves the second alignment in full: an int and a long measure 4 + 8 + 8 = 20, though
        // Prepare uses 16 from offset 0.
        Item2.MeasureAfter(ref size, ref alignment);
    }

    public void Prepare(ref int offset)
    {
        Item1.PrepareAligned(ref offset);
        Item2.PrepareAligned(ref offset);
    }

    public readonly void CopyTo(in L_Union<T1, T2> newDescriptor, byte* newMem, byte* mem)
    {
        Item1.CopyTo(newDescriptor.Item1, newMem, mem);
        Item2.CopyTo(newDescriptor.Item2, newMem, mem);
    }
}
