using System.Runtime.InteropServices;
using Engine.Drawing;
using Engine.Loop;

namespace Desktop.Start;

/// <summary>The C library's heap, which holds decoded textures and the graphics driver's memory.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;
    const double TrimSeconds = 2;

    /// <summary>Software drawing needs about so many bytes for each triangle of a picture, and allocates them in such blocks.</summary>
    const int TriangleSize = 220, BlockSize = 65 << 10;

    static nint[] s_kept = [];
    static long s_triangles;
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
    /// Software drawing leaves tens of megabytes of holes in the heap. What a picture like this one needs is held while the others
    /// are given back: getting it anew would take up to a tenth of a second.
    /// </summary>
    static unsafe void ReturnHoles()
    {
        if (GraphicsDevice.Current is not { IsSoftware: true } device) return;
        long triangles = Math.Max(device.Triangles - s_triangles, 0);
        s_triangles = device.Triangles;
        if (Time.UnscaledNow < s_nextTrim) return;
        s_nextTrim = Time.UnscaledNow + TrimSeconds;
        int count = (int)(triangles * TriangleSize / BlockSize) + 16;
        if (count > s_kept.Length) s_kept = new nint[count * 2];
        var kept = s_kept.AsSpan(0, count);
        foreach (ref nint block in kept) block = (nint)NativeMemory.Alloc(BlockSize);
        Trim(bytesToKeep: 0);
        foreach (nint block in kept) NativeMemory.Free((void*)block);
    }

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint bytesToKeep);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
