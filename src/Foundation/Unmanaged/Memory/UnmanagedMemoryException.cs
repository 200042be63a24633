using Engine.Logging;

namespace Foundation.Unmanaged;

/// <summary>Native memory was used that isn't, or is no longer, the caller's.</summary>
public sealed unsafe class UnmanagedMemoryException(string message) : Exception(message)
{
    public static bool CheckIfNotZeroed(byte* start, int size) => FirstNotZeroed(start, size) >= 0;

    /// <summary>For hunting stray writes. Only logs, so that the hunt can go on.</summary>
    public static void ThrowIfNotZeroed(byte* start, int size)
    {
        int offset = FirstNotZeroed(start, size);
        if (offset < 0) return;
        EngineLog.Exception(new UnmanagedMemoryException(
            $"Unmanaged memory is not zeroed. This means non allocated memory is being used. Size: {size}, Offset: {offset}"));
    }

    static int FirstNotZeroed(byte* start, int size) => new Span<byte>(start, Math.Max(size, 0)).IndexOfAnyExcept((byte)0);
}
