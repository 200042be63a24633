using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Foundation.Unmanaged;

/// <summary>The index checks that all containers share.</summary>
static class Guard
{
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void InRange<T>(int index, int length, string container)
    {
        if ((uint)index >= (uint)length) ThrowOutOfRange<T>(index, length, container);
    }

    [DoesNotReturn]
    static void ThrowOutOfRange<T>(int index, int length, string container) =>
        throw new IndexOutOfRangeException($"Index {index} is out of range for {container}<{typeof(T).Name}> of length {length}");
}
