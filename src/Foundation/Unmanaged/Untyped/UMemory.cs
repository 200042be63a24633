namespace Foundation.Unmanaged;

/// <summary>
/// A block of bytes in native memory. Copies share it, and one owner disposes of it. <see cref="As{T}"/> shows it as values
/// of a type.
/// </summary>
public readonly unsafe struct UMemory : IDisposable
{
    readonly MemoryHandle m_handle;

    public UMemory(int byteLength, int alignment, Allocator allocator) =>
        m_handle = UnmanagedMemory.Allocate(allocator, byteLength, alignment);

    internal UMemory(MemoryHandle handle) => m_handle = handle;

    public bool IsValid => m_handle.IsValid;

    public int ByteLength => UnmanagedMemory.GetLength(m_handle);

    public AllocInfo AllocInfo => UnmanagedMemory.GetAllocInfo(m_handle);

    /// <summary>Good until the memory is disposed of.</summary>
    public Span<byte> AsSpan() => new(UnmanagedMemory.GetAccess(m_handle, out int length), length);

    public bool IsValidForType<T>() where T : unmanaged => IsValid && ByteLength % sizeof(T) == 0;

    /// <summary>The same memory, not a copy.</summary>
    public UArray<T> As<T>() where T : unmanaged
    {
        if (ByteLength % sizeof(T) != 0)
            throw new InvalidOperationException($"Memory length {ByteLength} is not a multiple of {sizeof(T)}");
        return new UArray<T>(m_handle);
    }

    public UMemory Clone(Allocator allocator) => new(UnmanagedMemory.AllocateCopy(m_handle, allocator));

    public void Dispose()
    {
        if (!IsValid) throw new InvalidOperationException("Invalid memory");
        UnmanagedMemory.Free(m_handle);
    }
}
