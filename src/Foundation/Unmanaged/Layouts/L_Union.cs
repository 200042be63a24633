namespace Foundation.Unmanaged;

/// <summary>Two parts that follow each other and count as one. More than two are unions within a union.</summary>
public unsafe struct L_Union<T1, T2>(T1 item1, T2 item2) : IMemoryLayoutDescriptor<L_Union<T1, T2>>
    where T1 : unmanaged, IMemoryLayoutDescriptor<T1> where T2 : unmanaged, IMemoryLayoutDescriptor<T2>
{
    public T1 Item1 = item1;
    public T2 Item2 = item2;

    /// <summary>With room for the gap that the second part may need in front of it.</summary>
    public readonly void GetInfo(out int size, out int alignment)
    {
        Item1.GetInfo(out int size1, out int align1);
        Item2.GetInfo(out int size2, out int align2);
        (size, alignment) = (size1 + align2 + size2, Math.Max(align1, align2));
    }

    public void Prepare(ref int offset)
    {
        Item1.Prepare(ref offset);
        Item2.GetInfo(out _, out int alignment);
        offset = UUtility.Align(offset, alignment);
        Item2.Prepare(ref offset);
    }

    public readonly void CopyTo(in L_Union<T1, T2> newDescriptor, byte* newMem, byte* mem)
    {
        Item1.CopyTo(newDescriptor.Item1, newMem, mem);
        Item2.CopyTo(newDescriptor.Item2, newMem, mem);
    }
}
