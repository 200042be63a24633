using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Loop;

namespace Desktop.Start;

/// <summary>The C library's heap, which holds decoded textures and the graphics driver's memory.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;
    const double TrimSeconds = 2;

    /// <summary>Software drawing allocates blocks of about this size.</summary>
    const int BlockSize = 65 << 10;

    /// <summary>As many as the picture of a busy level needs.</summary>
    static readonly nint[] s_kept = new nint[370];

    static double s_nextTrim;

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
        SetOption(TrimThreshold, 64 << 20);

        // Each thread that has unpacked a picture would otherwise keep a heap of its own, with megabytes of room to spare.
        SetOption(ArenaMax, 1);

        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder + 2, ReturnHoles);
    }

    /// <summary>
    /// Software drawing leaves tens of megabytes of holes in the heap. What the next picture needs is held while the others are
    /// given back: getting it anew would take up to a tenth of a second.
    /// </summary>
    static unsafe void ReturnHoles()
    {
        if (GraphicsDevice.Current is not { IsSoftware: true } || Time.UnscaledNow < s_nextTrim) return;
        s_nextTrim = Time.UnscaledNow + TrimSeconds;
        for (int i = 0; i < s_kept.Length; i++) s_kept[i] = (nint)NativeMemory.Alloc(BlockSize);
        Trim(bytesToKeep: 0);
        foreach (nint block in s_kept) NativeMemory.Free((void*)block);
    }

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint bytesToKeep);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
