using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>Cuts zeroed pieces off one block, front to back, and takes them back all at once.</summary>
sealed unsafe class StackAllocator(int totalBytes)
{
    readonly byte* m_memory = (byte*)NativeMemory.Alloc((nuint)totalBytes);

    public int TotalBytes => totalBytes;

    public int UsedBytes { get; private set; }

    /// <returns>Null if not enough is left.</returns>
    public byte* Allocate(int size, int alignment)
    {
        nint padding = -(nint)(m_memory + UsedBytes) & (alignment - 1);
        if (totalBytes - UsedBytes - padding < size) return null;
        byte* address = m_memory + UsedBytes + padding;
        UsedBytes += (int)padding + size;
        NativeMemory.Clear(address, (nuint)size);
        return address;
    }

    public void Clear() => UsedBytes = 0;
}
