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

    /// <summary>Adopts memory that was allocated elsewhere.</summary>
    public UMemory(MemoryHandle handle) => m_handle = handle;

    public MemoryHandle Handle => m_handle;

    public bool IsValid => m_handle.IsValid;

    public AllocInfo AllocInfo => UnmanagedMemory.GetAllocInfo(m_handle);

    public Allocator Allocator => AllocInfo.AllocatorType;

    public int ByteLength => UnmanagedMemory.GetLength(ValidHandle);

    public int Align => UnmanagedMemory.GetAlign(ValidHandle);

    MemoryHandle ValidHandle => IsValid ? m_handle : throw new InvalidOperationException("Invalid memory");

    /// <summary>The address of one of its bytes, valid until the memory is disposed of.</summary>
    public byte* Offset(int offset)
    {
        byte* start = UnmanagedMemory.GetAccess(m_handle, out int length);
        if ((uint)offset >= (uint)length)
            throw new ArgumentOutOfRangeException(nameof(offset), offset, $"Offset must be between 0 and {length}");
        return start + offset;
    }

    /// <summary>Valid until the memory is disposed of.</summary>
    public Span<byte> AsSpan() => new(UnmanagedMemory.GetAccess(m_handle, out int length), length);

    public bool IsValidForType<T>() where T : unmanaged => IsValid && ByteLength % sizeof(T) == 0;

    /// <summary>The same memory, not a copy.</summary>
    public UMemory<T> As<T>() where T : unmanaged
    {
        if (AllocInfo.Length % sizeof(T) != 0)
            throw new InvalidOperationException($"Memory length {ByteLength} is not a multiple of {sizeof(T)}");
        return new UMemory<T>(this);
    }

    public UMemory Clone(Allocator allocator) => new(UnmanagedMemory.AllocateCopy(m_handle, allocator));

    public void ThrowIfInvalid() => _ = ValidHandle;

    public void Dispose() => UnmanagedMemory.Free(ValidHandle);
}
