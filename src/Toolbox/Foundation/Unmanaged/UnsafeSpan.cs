using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>
/// A span of native memory that can be stored anywhere. It checks nothing, and is valid only as long as the memory stays where it
/// is.
/// </summary>
public readonly unsafe struct UnsafeSpan<T>(T* ptr, int length) where T : unmanaged
{
    public T* Ptr => ptr;

    public int Length => length;

    public bool IsValid => ptr != null;

    public ref T this[int index] => ref ptr[index];

    public static implicit operator Span<T>(UnsafeSpan<T> span) => new(span.Ptr, span.Length);

    public static implicit operator ReadOnlySpan<T>(UnsafeSpan<T> span) => new(span.Ptr, span.Length);

    /// <summary>The span must lie in native memory, or be pinned.</summary>
    public static implicit operator UnsafeSpan<T>(Span<T> span) =>
        new(span.IsEmpty ? null : (T*)Unsafe.AsPointer(ref MemoryMarshal.GetReference(span)), span.Length);

    /// <inheritdoc cref="implicit operator UnsafeSpan{T}(Span{T})"/>
    public static implicit operator UnsafeSpan<T>(ReadOnlySpan<T> span) =>
        MemoryMarshal.CreateSpan(ref MemoryMarshal.GetReference(span), span.Length);

    public Span<T> AsSpan() => this;

    public UnsafeSpan<T> SliceUnsafe(int start, int length) => new(Ptr + start, length);
}
