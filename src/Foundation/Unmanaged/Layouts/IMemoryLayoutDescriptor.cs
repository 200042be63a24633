namespace Foundation.Unmanaged;

/// <summary>Describes one part of a <see cref="CompositeMemory{T}"/>, and knows where it lies.</summary>
public unsafe interface IMemoryLayoutDescriptor<T> where T : unmanaged, IMemoryLayoutDescriptor<T>
{
    void GetInfo(out int size, out int alignment);

    /// <summary>Takes the place at the offset, and moves that to the part's end.</summary>
    void Prepare(ref int offset);

    void CopyTo(in T newDescriptor, byte* newMem, byte* mem);
}
