using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>Lends zeroed blocks of one size. Its memory is reserved when the first is asked for, and never given back.</summary>
sealed unsafe class PoolAllocator(int blockSize, int blockCount)
{
    /// <summary>Of every block; their size is a multiple of it.</summary>
    public const int Alignment = 64;

    byte* m_memory;

    /// <summary>The block that was freed last. Each free block begins with the address of the next one.</summary>
    byte* m_firstFree;

    /// <summary>Blocks from here on were never used.</summary>
    int m_usedBlocks;

    public int BlockSize => blockSize;

    public int AllocationCount { get; private set; }

    public int TotalBytes => m_memory == null ? 0 : blockSize * blockCount;

    public int UsedBytes => blockSize * AllocationCount;

    /// <param name="size">So many bytes are zeroed.</param>
    /// <returns>Null if all blocks are lent.</returns>
    public byte* Allocate(int size)
    {
        if (AllocationCount == blockCount) return null;
        if (m_memory == null) m_memory = (byte*)NativeMemory.AlignedAlloc((nuint)(blockSize * blockCount), Alignment);
        byte* block = m_firstFree;
        if (block == null) block = m_memory + blockSize * m_usedBlocks++;
        else m_firstFree = *(byte**)block;
        AllocationCount++;
        NativeMemory.Clear(block, (nuint)size);
        return block;
    }

    public void Free(byte* block)
    {
        *(byte**)block = m_firstFree;
        m_firstFree = block;
        AllocationCount--;
    }
}
