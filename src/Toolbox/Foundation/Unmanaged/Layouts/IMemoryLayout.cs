namespace Foundation.Unmanaged;

/// <summary>
/// Lists the parts of a <see cref="CompositeMemory{T}"/>. Implemented by a struct with one descriptor per part.
/// </summary>
public unsafe interface IMemoryLayout<T> where T : unmanaged, IMemoryLayout<T>
{
    /// <summary>Adds each descriptor to the builder, which assigns its offset.</summary>
    void PopulateBuilder(ref MemoryBuilder builder);

    /// <summary>Copies each part from one block to another, which has the same parts in other sizes.</summary>
    void CopyTo(in T newLayout, byte* newMem, byte* mem);

    /// <summary>The end offset of the last part, once the parts are laid out.</summary>
    int GetTotalSize();
}
