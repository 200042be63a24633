namespace Foundation.Unmanaged;

/// <summary>
/// An array of unmanaged values in native memory. The array is only a handle: copies share the values, even after
/// <see cref="Resize"/>, and one owner disposes of them.
/// </summary>
public readonly struct UArray<T> : IDisposable where T : unmanaged
{
    readonly UMemory<T> m_memory;

    /// <param name="align">In bytes; 0 stands for the type's own alignment.</param>
    public UArray(int length, Allocator allocator, int align = 0) => m_memory = new(length, allocator, align);

    public UArray(ReadOnlySpan<T> items, Allocator allocator) : this(items.Length, allocator) => items.CopyTo(AsSpan());

    public bool IsValid => m_memory.IsValid;

    public Allocator Allocator => m_memory.Allocator;

    public int Length => m_memory.TLength;

    public ref T this[int index] => ref m_memory[index];

    /// <inheritdoc cref="UMemory{T}.Copy"/>
    public static void Copy(UArray<T> src, int srcIndex, UArray<T> dst, int dstIndex, int length) =>
        UMemory<T>.Copy(dst.m_memory, dstIndex, src.m_memory, srcIndex, length);

    /// <inheritdoc cref="UMemory{T}.AsSpan"/>
    public Span<T> AsSpan() => m_memory.AsSpan();

    public Span<T>.Enumerator GetEnumerator() => AsSpan().GetEnumerator();

    /// <summary>Keeps what fits; new values are zero.</summary>
    public unsafe void Resize(int length) => m_memory.Resize(checked(length * sizeof(T)));

    /// <inheritdoc cref="UMemory{T}.EnsureCapacity"/>
    public void EnsureCapacity(int capacity) => m_memory.EnsureCapacity(capacity);

    public void ThrowIfInvalid() => Guard.IsValid<T>(IsValid, nameof(UArray<>));

    public void Dispose()
    {
        if (Guard.MayDispose<T>(IsValid, nameof(UArray<>))) m_memory.Dispose();
    }
}
