using System.Runtime.InteropServices;
using Core.UI;
using Engine.Objects;

namespace Desktop.Start;

/// <summary>The C library's heap, which holds decoded textures and the graphics driver's memory.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;

    /// <summary>
    /// glibc keeps large freed blocks for later use, which adds up to hundreds of megabytes. With a fixed threshold it
    /// returns them to the system.
    /// </summary>
    public static void ReturnFreeMemory()
    {
        if (!OperatingSystem.IsLinux()) return;
        if (!NativeLibrary.TryLoad("libc.so.6", out nint libc) || !NativeLibrary.TryGetExport(libc, "malloc_trim", out _)) return;
        SetOption(MmapThreshold, 2 << 20);

        // What software drawing allocates in every frame must stay in the heap, or the frame rate halves.
        SetOption(TrimThreshold, 256 << 20);

        // Each thread that has unpacked a picture would otherwise keep a heap of its own, with megabytes of room to spare.
        SetOption(ArenaMax, 1);

        Scenes.Loaded += static (_, _) => ReturnHoles();
    }

    /// <summary>
    /// Software drawing leaves tens of megabytes of holes in the heap. The picture after they are given back takes a tenth of a
    /// second, as it needs that memory anew, so this waits for a loading picture.
    /// </summary>
    static void ReturnHoles()
    {
        if (LoadingScreen.CoversAll) Trim(bytesToKeep: 0);
    }

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint bytesToKeep);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
