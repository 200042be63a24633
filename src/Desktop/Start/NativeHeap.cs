using System.Runtime.InteropServices;

namespace Desktop.Start;

/// <summary>The C library's heap, which holds decoded textures and the graphics driver's memory.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MmapThreshold = -3;

    /// <summary>
    /// glibc keeps large freed blocks for later use, which adds up to hundreds of megabytes. With a fixed threshold it
    /// returns them to the system.
    /// </summary>
    public static void ReturnLargeBlocks()
    {
        if (!OperatingSystem.IsLinux()) return;
        if (!NativeLibrary.TryLoad("libc.so.6", out nint libc) || !NativeLibrary.TryGetExport(libc, "mallopt", out _)) return;
        SetOption(MmapThreshold, 2 << 20);

        // What software drawing allocates in every frame must stay in the heap, or the frame rate halves.
        SetOption(TrimThreshold, 32 << 20);
    }

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
