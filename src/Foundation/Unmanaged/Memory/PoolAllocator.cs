using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>A pool of fixed-size blocks. Its memory is reserved at the first allocation.</summary>
public sealed unsafe class PoolAllocator(int blockSize, int blockCount) : IAllocator
{
    const int BlockAlignment = 64;
    const float NearCapacityUtilization = 0.9f;

    /// <summary>The stride between blocks: the block size, a header, and alignment padding.</summary>
    readonly int m_actualBlockSize = (blockSize + sizeof(int) + BlockAlignment) & -BlockAlignment;

    byte* m_memory;

    /// <summary>The block that was freed last. Each free block begins with the address of the next one.</summary>
    byte* m_firstFree;

    /// <summary>Blocks from here on were never used.</summary>
    int m_usedBlocks;

    public string Name => $"PoolAllocator_{blockSize}";

    public int BlockSize => blockSize;

    public int BlockCount => blockCount;

    public int AllocationCount { get; private set; }

    /// <summary>The number of blocks on the free list.</summary>
    public int FreeCount => m_usedBlocks - AllocationCount;

    public float Utilization => (float)AllocationCount / blockCount;

    public bool IsNearCapacity => Utilization > NearCapacityUtilization;

    public long TotalBytes => m_memory == null ? 0 : (long)m_actualBlockSize * blockCount;

    public long UsedBytes => (long)m_actualBlockSize * AllocationCount;

    public bool IsValidForAllocation(int size, Allocator allocator) => size <= blockSize;

    public bool HasCapacity(long size) => size <= blockSize && AllocationCount < blockCount;

    public byte* Allocate(int size, int alignment)
    {
        if (!HasCapacity((long)size + alignment)) throw new OutOfMemoryException($"Pool allocator {Name} is out of memory.");
        if (m_memory == null) m_memory = (byte*)NativeMemory.AlignedAlloc((nuint)(m_actualBlockSize * blockCount), BlockAlignment);
        byte* block = m_firstFree;
        if (block == null) block = m_memory + m_actualBlockSize * m_usedBlocks++;
        else m_firstFree = *(byte**)block;
        AllocationCount++;
        byte* address = UUtility.Align(block, alignment);
        NativeMemory.Clear(address, (nuint)size);
        return address;
    }

    public void Free(byte* address)
    {
        byte* block = address - (address - m_memory) % m_actualBlockSize;
        *(byte**)block = m_firstFree;
        m_firstFree = block;
        AllocationCount--;
    }

    public void Dispose()
    {
        NativeMemory.AlignedFree(m_memory);
        m_memory = m_firstFree = null;
        AllocationCount = m_usedBlocks = 0;
    }
}
