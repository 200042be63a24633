using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>
/// A bump allocator: allocates from one block, front to back, and frees everything at once. The block is reserved on first use.
/// </summary>
public sealed unsafe class StackAllocator(string name, int totalBytes) : IAllocator
{
    byte* m_memory;

    public string Name => name;

    public long TotalBytes => m_memory == null ? 0 : totalBytes;

    public long UsedBytes { get; private set; }

    public int AllocationCount { get; private set; }

    public bool IsValidForAllocation(int size, Allocator allocator) => allocator == Allocator.Temp;

    public bool HasCapacity(long size) => UsedBytes + size <= totalBytes;

    public byte* Allocate(int size, int alignment)
    {
        if (!HasCapacity((long)size + alignment))
            throw new OutOfMemoryException(
                $"Stack allocator {name} is out of memory. Requested {size} bytes, {totalBytes - UsedBytes} bytes left.");
        if (m_memory == null) m_memory = (byte*)NativeMemory.Alloc((nuint)totalBytes);
        byte* address = UUtility.Align(m_memory + UsedBytes, alignment);
        UsedBytes = address + size - m_memory;
        AllocationCount++;
        NativeMemory.Clear(address, (nuint)size);
        return address;
    }

    /// <summary>The space is reclaimed only by <see cref="ClearStack"/>.</summary>
    public void Free(byte* address) => AllocationCount--;

    public void ClearStack() => (UsedBytes, AllocationCount) = (0, 0);

    public void Dispose()
    {
        NativeMemory.Free(m_memory);
        m_memory = null;
        ClearStack();
    }
}
