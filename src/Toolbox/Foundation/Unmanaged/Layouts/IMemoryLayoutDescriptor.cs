namespace Foundation.Unmanaged;

/// <summary>Describes one part of a <see cref="CompositeMemory{T}"/>, including its offset.</summary>
public unsafe interface IMemoryLayoutDescriptor<T> where T : unmanaged, IMemoryLayoutDescriptor<T>
{
    void GetInfo(out int size, out int alignment);

    /// <summary>Places the part at the offset, and advances the offset past it.</summary>
    void Prepare(ref int offset);

    void CopyTo(in T newDescriptor, byte* newMem, byte* mem);
}
