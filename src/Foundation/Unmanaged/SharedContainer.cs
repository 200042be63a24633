namespace Foundation.Unmanaged;

/// <summary>
/// Stores a container's struct in native memory, behind a handle. So the handle can be copied and stored anywhere, every copy
/// sees the same container, however often that grows, and all of them detect when it was disposed of.
/// </summary>
readonly unsafe struct SharedContainer<TContainer> where TContainer : unmanaged, IDisposable
{
    readonly MemoryHandle m_handle;

    public SharedContainer(in TContainer container, Allocator allocator)
    {
        m_handle = UnmanagedMemory.Allocate(allocator, sizeof(TContainer), UUtility.AlignOf<TContainer>());
        Value = container;
    }

    public SharedContainer(MemoryHandle handle) => m_handle = handle;

    public MemoryHandle Handle => m_handle;

    public bool IsValid => m_handle.IsValid;

    public Allocator Allocator => UnmanagedMemory.GetAllocInfo(m_handle).AllocatorType;

    /// <summary>Stays the same however often the container grows.</summary>
    public TContainer* Address => (TContainer*)UnmanagedMemory.GetAccess(m_handle, out _);

    public ref TContainer Value => ref *Address;

    public void Dispose<TItem>(string name)
    {
        if (!Guard.MayDispose<TItem>(IsValid, name)) return;
        Value.Dispose();
        UnmanagedMemory.Free(m_handle);
    }
}
