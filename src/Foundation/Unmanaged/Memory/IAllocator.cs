namespace Foundation.Unmanaged;

/// <summary>A source of zeroed native memory. Disposing gives all of it back to the system.</summary>
public unsafe interface IAllocator : IDisposable
{
    string Name { get; }

    /// <summary>The bytes reserved so far.</summary>
    long TotalBytes { get; }

    long UsedBytes { get; }

    int AllocationCount { get; }

    /// <summary>Whether it serves requests of this size and lifetime at all.</summary>
    bool IsValidForAllocation(int size, Allocator allocator);

    /// <param name="size">Including alignment padding.</param>
    bool HasCapacity(long size);

    /// <exception cref="OutOfMemoryException">It has no capacity.</exception>
    byte* Allocate(int size, int alignment);

    void Free(byte* address);
}
