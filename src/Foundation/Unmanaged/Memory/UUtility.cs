using System.Runtime.CompilerServices;

namespace Foundation.Unmanaged;

/// <summary>Alignment, and checked access to raw addresses. For copying and clearing there is <c>NativeMemory</c>.</summary>
public static unsafe class UUtility
{
    /// <summary>The natural alignment of a type, in bytes.</summary>
    public static int AlignOf<T>() where T : unmanaged => Unsafe.SizeOf<AlignOfHelper<T>>() - Unsafe.SizeOf<T>();

    /// <summary>Rounds the value up to a multiple of the alignment, which is a power of two.</summary>
    public static int Align(int value, int alignment) => (value + alignment - 1) & -alignment;

    /// <summary>The first aligned address that leaves that many times the alignment free after the given one.</summary>
    public static byte* Align(byte* ptr, int alignment, int padding = 0)
    {
        if (ptr == null) throw new ArgumentNullException(nameof(ptr), "Align | Pointer is null.");
        if (alignment <= 0) throw new ArgumentOutOfRangeException(nameof(alignment), "Alignment must be greater than 0.");
        return (byte*)(((nint)ptr + (nint)alignment * (padding + 1) - 1) & -alignment);
    }

    /// <summary>Compares bytes lexicographically. Invalid arguments are logged and count as a difference.</summary>
    public static int MemCmp(void* ptr1, void* ptr2, int size)
    {
        if (ptr1 != null && ptr2 != null && size >= 0)
            return new ReadOnlySpan<byte>(ptr1, size).SequenceCompareTo(new ReadOnlySpan<byte>(ptr2, size));
        Log.Exception(
            ptr1 == null ? new ArgumentNullException(nameof(ptr1), "MemCmp | Pointer 1 is null")
            : ptr2 == null ? new ArgumentNullException(nameof(ptr2), "MemCmp | Pointer 2 is null")
            : new ArgumentOutOfRangeException(nameof(size), $"MemCmp | Size cannot be negative: {size}"));
        return -1;
    }

    public static ref T AsRef<T>(void* ptr) where T : unmanaged
    {
        if (ptr == null) throw new ArgumentNullException(nameof(ptr), "AsRef | Pointer is null");
        return ref *(T*)ptr;
    }

    /// <summary>The index isn't checked.</summary>
    public static ref T ArrayElementAsRef<T>(void* ptr, int index) where T : unmanaged
    {
        if (ptr == null) throw new ArgumentNullException(nameof(ptr), "ArrayElementAsRef | Pointer is null");
        return ref ((T*)ptr)[index];
    }

    /// <inheritdoc cref="ArrayElementAsRef"/>
    public static T ReadArrayElement<T>(void* source, int index) where T : unmanaged => source != null
        ? ((T*)source)[index]
        : throw new ArgumentNullException(nameof(source), "ReadArrayElement | Source pointer is null");

    /// <summary>The index isn't checked. A missing destination is only logged.</summary>
    public static void WriteArrayElement<T>(void* destination, int index, T value) where T : unmanaged
    {
        if (destination != null) ((T*)destination)[index] = value;
        else Log.Exception(new ArgumentNullException(nameof(destination), "WriteArrayElement | Destination pointer is null"));
    }

    struct AlignOfHelper<T>
    {
#pragma warning disable CS0649, CS0169, IDE0044, IDE0051 // measured, never filled
        byte m_before;
        T m_value;
#pragma warning restore
    }
}
