namespace Foundation.Unmanaged;

/// <summary>
/// An array of unmanaged values in native memory that caches its address, so that reading a value needs no handle lookup. Copies
/// go stale when one is resized or disposed of: keep one, where it is used.
/// </summary>
public unsafe struct UnsafeArray<T> : IDisposable where T : unmanaged
{
    readonly MemoryHandle m_handle;

    public UnsafeArray(int capacity, Allocator allocator)
    {
        m_handle = UnmanagedMemory.Allocate(allocator, SizeOf(capacity), UUtility.AlignOf<T>());
        Ptr = (T*)UnmanagedMemory.GetAccess(m_handle, out _);
        Length = capacity;
    }

    public UnsafeArray(ReadOnlySpan<T> items, Allocator allocator) : this(items.Length, allocator) => items.CopyTo(AsSpan());

    public T* Ptr { get; private set; }

    public int Length { get; private set; }

    public readonly bool IsValid => m_handle.IsValid;

    public readonly Allocator Allocator => UnmanagedMemory.GetAllocInfo(m_handle).AllocatorType;

    public readonly ref T this[int index]
    {
        get
        {
            Guard.InRange<T>(index, Length, nameof(UnsafeArray<>));
            return ref Ptr[index];
        }
    }

    public readonly Span<T> AsSpan() => new(Ptr, Length);

    public readonly Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    /// <summary>Keeps what fits; new values are zero.</summary>
    public void Resize(int length)
    {
        UnmanagedMemory.Reallocate(m_handle, SizeOf(length));
        Ptr = (T*)UnmanagedMemory.GetAccess(m_handle, out _);
        Length = length;
    }

    /// <summary>Does nothing for an array without memory.</summary>
    public void Dispose()
    {
        if (IsValid) UnmanagedMemory.Free(m_handle);
        this = default;
    }

    static int SizeOf(int length) => checked(length * sizeof(T));
}
