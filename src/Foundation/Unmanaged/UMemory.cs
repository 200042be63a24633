using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>
/// A <see cref="UMemory"/> seen as values of one type; bytes after the last whole value are never touched. Copies share it, even
/// after <see cref="Resize"/>, and one owner disposes of it.
/// </summary>
public readonly unsafe struct UMemory<T> : IDisposable where T : unmanaged
{
    readonly UMemory m_bytes;

    /// <param name="align">In bytes; 0 stands for the type's own alignment.</param>
    public UMemory(int length, Allocator allocator, int align = 0) =>
        m_bytes = new UMemory(checked(length * sizeof(T)), align == 0 ? UUtility.AlignOf<T>() : align, allocator);

    internal UMemory(UMemory bytes) => m_bytes = bytes;

    public bool IsValid => m_bytes.IsValid;

    public Allocator Allocator => m_bytes.Allocator;

    public int Align => m_bytes.Align;

    public int ByteLength => m_bytes.AsSpan().Length;

    /// <summary>The number of whole values.</summary>
    public int TLength => AsSpan().Length;

    public ref T this[int index]
    {
        get
        {
            var items = AsSpan();
            Guard.InRange<T>(index, items.Length, nameof(UMemory<>));
            return ref items[index];
        }
    }

    /// <summary>The ranges may overlap. One that doesn't fit fails before anything is copied.</summary>
    public static void Copy(UMemory<T> dst, int dstIndex, UMemory<T> src, int srcIndex, int length)
    {
        dst.m_bytes.ThrowIfInvalid();
        src.m_bytes.ThrowIfInvalid();
        src.AsSpan().Slice(srcIndex, length).CopyTo(dst.AsSpan().Slice(dstIndex, length));
    }

    /// <summary>Valid until the memory is resized or disposed of.</summary>
    public Span<T> AsSpan() => MemoryMarshal.Cast<byte, T>(m_bytes.AsSpan());

    /// <summary>The same memory as bytes.</summary>
    public UMemory AsTypeless()
    {
        m_bytes.ThrowIfInvalid();
        return m_bytes;
    }

    /// <param name="span">Exactly as long as the memory.</param>
    public void CopyTo(Span<T> span)
    {
        if (span.Length != TLength) throw new ArgumentException("Span length does not match memory length");
        AsSpan().CopyTo(span);
    }

    public UMemory<T> Clone(Allocator allocator) => new(AsTypeless().Clone(allocator));

    /// <summary>Keeps what fits; new bytes are zero.</summary>
    public void Resize(int newByteLength) => UnmanagedMemory.Reallocate(AsTypeless().Handle, newByteLength);

    /// <summary>Grows to at least twice the length, unless it already has the requested capacity.</summary>
    public void EnsureCapacity(int capacity)
    {
        if (TLength < capacity) Resize(checked(Math.Max(capacity, 2 * TLength) * sizeof(T)));
    }

    public void Dispose() => m_bytes.Dispose();
}
