using System.Runtime.InteropServices;
using Engine.Logging;

namespace Foundation.Unmanaged;

/// <summary>
/// A block of plain values in native memory. The array is only a handle: copies share the values, even after
/// <see cref="Resize"/>, and one owner disposes of them.
/// </summary>
public readonly struct UArray<T> : IDisposable where T : unmanaged
{
    readonly MemoryHandle m_handle;

    /// <param name="align">In bytes; 0 stands for the type's own alignment.</param>
    public UArray(int length, Allocator allocator, int align = 0) =>
        m_handle = UnmanagedMemory.Allocate(allocator, SizeOf(length), align == 0 ? UUtility.AlignOf<T>() : align);

    public UArray(ReadOnlySpan<T> items, Allocator allocator) : this(items.Length, allocator) => items.CopyTo(AsSpan());

    internal UArray(MemoryHandle handle) => m_handle = handle;

    public bool IsValid => m_handle.IsValid;

    public Allocator Allocator => UnmanagedMemory.GetAllocInfo(m_handle).AllocatorType;

    public int Length => AsSpan().Length;

    public ref T this[int index]
    {
        get
        {
            var items = AsSpan();
            Guard.InRange<T>(index, items.Length, nameof(UArray<>));
            return ref items[index];
        }
    }

    /// <summary>Good until the array is resized or disposed of.</summary>
    public unsafe Span<T> AsSpan() =>
        MemoryMarshal.Cast<byte, T>(new Span<byte>(UnmanagedMemory.GetAccess(m_handle, out int length), length));

    public Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    /// <summary>The same memory as bytes.</summary>
    public UMemory AsTypeless() => new(m_handle);

    /// <summary>Keeps what fits; new values are zero.</summary>
    public void Resize(int length) => UnmanagedMemory.Reallocate(m_handle, SizeOf(length));

    /// <summary>Grows to at least twice the length, unless it is long enough.</summary>
    public void EnsureCapacity(int capacity)
    {
        if (Length < capacity) Resize(Math.Max(capacity, 2 * Length));
    }

    public void Dispose()
    {
        if (IsValid) UnmanagedMemory.Free(m_handle);
        else EngineLog.Error($"Cannot dispose invalid UArray<{typeof(T).FullName}>");
    }

    static unsafe int SizeOf(int length) => checked(length * sizeof(T));
}
