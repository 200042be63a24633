/*
 * Checks indices, validity and disposal for the native containers; the type argument and container
 * name serve only the messages.
 */
using System.Diagnostics.CodeAnalysis;
using System.Runtime.CompilerServices;

namespace Foundation.Unmanaged;

/// <summary>The checks that all containers share.</summary>
static class Guard
{
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    public static void InRange<T>(int index, int length, string container)
    {
        // As an unsigned number, -1 becomes 4294967295, so one comparison catches negative indices
        // too. With length 0 every index fails.
        if ((uint)index >= (uint)length) ThrowOutOfRange<T>(index, length, container);
    }

    public static void IsValid<T>(bool isValid, string container)
    {
        if (!isValid) throw new InvalidOperationException($"Cannot access invalid {container}<{typeof(T).FullName}>");
    }

    /// <summary>Disposing of a container twice is only logged.</summary>
    public static bool MayDispose<T>(bool isValid, string container)
    {
        if (!isValid) Log.Error($"Cannot dispose invalid {container}<{typeof(T).FullName}>");
        return isValid;
    }

    /// <summary>
    /// Kept apart so that the inlined check stays small.
    /// </summary>
    [DoesNotReturn]
    static void ThrowOutOfRange<T>(int index, int length, string container) =>
        throw new IndexOutOfRangeException($"Index {index} is out of range for {container}<{typeof(T).Name}> of length {length}");
}
