namespace Foundation.Unmanaged;

/// <summary>Lays out the parts of a block one after another, each with its type's alignment.</summary>
public struct MemoryBuilder(int offset, int align)
{
    int m_offset = offset;
    int m_align = align;

    public void Add<T>(ref T descriptor) where T : unmanaged, IMemoryLayoutDescriptor<T> =>
        m_align = Math.Max(m_align, descriptor.PrepareAligned(ref m_offset));

    /// <inheritdoc cref="UnmanagedMemory.Allocate" path="/param"/>
    public readonly MemoryHandle Build(Allocator allocator, int skipFrames = 0) =>
        UnmanagedMemory.Allocate(allocator, m_offset, m_align, skipFrames + 1);
}
