namespace Foundation.Unmanaged;

/// <summary>Thrown on an invalid access to native memory, such as a use after free.</summary>
public sealed unsafe class UnmanagedMemoryException(string message) : Exception(message)
{
    public static bool CheckIfNotZeroed(byte* start, int size) => FirstNotZeroed(start, size) >= 0;

    /// <summary>For finding stray writes. Despite its name it only logs, so that the run continues.</summary>
    public static void ThrowIfNotZeroed(byte* start, int size)
    {
        int offset = FirstNotZeroed(start, size);
        if (offset < 0) return;
        Log.Exception(new UnmanagedMemoryException(
            $"Unmanaged memory is not zeroed. This means non allocated memory is being used. Size: {size}, Offset: {offset}"));
    }

    static int FirstNotZeroed(byte* start, int size) => new Span<byte>(start, Math.Max(size, 0)).IndexOfAnyExcept((byte)0);
}
