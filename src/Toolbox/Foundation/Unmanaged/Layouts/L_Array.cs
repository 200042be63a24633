namespace Foundation.Unmanaged;

/// <summary>An array of fixed-size elements within a composite block.</summary>
public unsafe struct L_Array(int length, int stride, int align) : IMemoryLayoutDescriptor<L_Array>
{
    public readonly int Length => length;

    /// <summary>The length of an element in bytes.</summary>
    public readonly int Stride => stride;

    public readonly int Align => align;

    public int Offset { get; private set; }

    public readonly int EndOffset => Offset + length * stride;

    public static L_Array OfType<T>(int length) where T : unmanaged => new(length, sizeof(T), UUtility.AlignOf<T>());

    /// <summary>The elements in the block that begins at the origin.</summary>
    public readonly StrideSpan AsSpan(byte* origin) => new(origin + Offset, length, stride);

    public readonly ref T AsRef<T>(byte* origin, int index) where T : unmanaged => ref AsSpan(origin).AsSpan<T>()[index];

    public readonly void GetInfo(out int size, out int alignment) => (size, alignment) = (checked(length * stride), align);

    public void Prepare(ref int offset)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(length);
        ArgumentOutOfRangeException.ThrowIfNegative(stride);
        Offset = offset;
        offset = checked(offset + length * stride);
    }

    /// <summary>Copies as many elements as fit.</summary>
    public readonly void CopyTo(in L_Array newDescriptor, byte* newMem, byte* mem)
    {
        var items = AsSpan(mem).AsSpan();
        var newItems = newDescriptor.AsSpan(newMem).AsSpan();
        items[..Math.Min(items.Length, newItems.Length)].CopyTo(newItems);
    }
}
