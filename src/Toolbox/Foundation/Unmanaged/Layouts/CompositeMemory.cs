namespace Foundation.Unmanaged;

/// <summary>
/// Values and arrays of several types in one piece of native memory. It begins with its own layout, so the handle alone finds
/// every part. Copies share it, even after <see cref="Reinitialize"/>, and one owner disposes of it.
/// </summary>
public readonly unsafe struct CompositeMemory<T> : IDisposable where T : unmanaged, IMemoryLayout<T>
{
    readonly MemoryHandle m_handle;

    /// <inheritdoc cref="UnmanagedMemory.Allocate" path="/param"/>
    public CompositeMemory(T layout, Allocator allocator, int skipFrames = 0)
    {
        var builder = new MemoryBuilder(sizeof(T), UUtility.AlignOf<T>());
        layout.PopulateBuilder(ref builder);
        m_handle = builder.Build(allocator, skipFrames + 1);
        *(T*)UnsafePointer = layout;
    }

    /// <summary>Adopts the <see cref="Handle"/> of a block of this layout.</summary>
    public CompositeMemory(MemoryHandle handle) => m_handle = handle;

    public MemoryHandle Handle => m_handle;

    public bool IsValid => m_handle.IsValid;

    public Allocator Allocator => UnmanagedMemory.GetAllocInfo(m_handle).AllocatorType;

    /// <summary>The base address for the descriptors, valid until the memory is reinitialized or disposed of.</summary>
    public byte* UnsafePointer => UnmanagedMemory.GetAccess(m_handle, out _);

    public ref readonly T Layout => ref *(T*)UnsafePointer;

    /// <summary>Resizes the parts. Contents that fit are kept; the rest is zeroed.</summary>
    /// <inheritdoc cref="UnmanagedMemory.Allocate" path="/param"/>
    public void Reinitialize(T newLayout, int skipFrames = 0)
    {
        var renewed = new CompositeMemory<T>(newLayout, Allocator, skipFrames + 1);
        Layout.CopyTo(renewed.Layout, renewed.UnsafePointer, UnsafePointer);
        UnmanagedMemory.ReassignHandle(m_handle, renewed.m_handle);
    }

    /// <inheritdoc cref="UnmanagedMemory.Allocate" path="/param"/>
    public CompositeMemory<T> Clone(Allocator allocator, int skipFrames = 0) =>
        new(UnmanagedMemory.AllocateCopy(m_handle, allocator, skipFrames + 1));

    public void Dispose() => UnmanagedMemory.Free(m_handle);
}
