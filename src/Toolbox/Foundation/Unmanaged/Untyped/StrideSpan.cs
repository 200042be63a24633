using System.Runtime.InteropServices;

namespace Foundation.Unmanaged;

/// <summary>A view of consecutive elements whose size is known only at run time.</summary>
public readonly unsafe ref struct StrideSpan(byte* address, int length, int stride)
{
    public int Length => length;

    /// <summary>The length of an element in bytes.</summary>
    public int Stride => stride;

    public Span<byte> this[int index]
    {
        get
        {
            Guard.InRange<byte>(index, length, nameof(StrideSpan));
            return new Span<byte>(address + (nint)index * stride, stride);
        }
    }

    public Span<byte> AsSpan() => new(address, length * stride);

    /// <summary>The elements as a typed span.</summary>
    public Span<T> AsSpan<T>() where T : unmanaged
    {
        if (sizeof(T) != stride)
            throw new InvalidOperationException($"{typeof(T).Name} takes {sizeof(T)} bytes, the elements take {stride}");
        return MemoryMarshal.Cast<byte, T>(AsSpan());
    }
}
