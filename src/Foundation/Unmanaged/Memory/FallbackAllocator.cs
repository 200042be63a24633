/*
 * Takes each block straight from UnmanagedMemory and records its size by address, for counting and
 * for freeing what is left on disposal.
 */
namespace Foundation.Unmanaged;

/// <summary>Asks the system for each block, and so serves whatever the other allocators can't.</summary>
public sealed unsafe class FallbackAllocator(string name) : IAllocator
{
    readonly Dictionary<nint, int> m_sizesByAddress = [];

    public string Name => name;

    /// <summary>
    /// Nothing is reserved ahead, so both figures are equal.
    /// </summary>
    public long TotalBytes => UsedBytes;

    public long UsedBytes { get; private set; }

    public int AllocationCount => m_sizesByAddress.Count;

    public bool IsValidForAllocation(int size, Allocator allocator) => true;

    public bool HasCapacity(long size) => true;

    public byte* Allocate(int size, int alignment)
    {
        byte* address = UnmanagedMemory.AllocUnsafe(size, alignment);
        m_sizesByAddress.Add((nint)address, size);
        UsedBytes += size;
        return address;
    }

    public void Free(byte* address)
    {
        // Free gets only an address, so the size comes from the record. An address without one,
        // such as a block already freed, is ignored.
        if (!m_sizesByAddress.Remove((nint)address, out int size)) return;
        UsedBytes -= size;
        UnmanagedMemory.FreeUnsafe(address);
    }

    public void Dispose()
    {
        // Frees the blocks still outstanding; their addresses must not be used afterwards.
        foreach (nint address in m_sizesByAddress.Keys) UnmanagedMemory.FreeUnsafe((byte*)address);
        m_sizesByAddress.Clear();
        UsedBytes = 0;
    }
}
