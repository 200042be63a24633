using System.Runtime.InteropServices;
using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;

namespace Desktop.Start;

/// <summary>The C library's heap, which holds decoded textures and the graphics driver's memory.</summary>
static partial class NativeHeap
{
    const int TrimThreshold = -1, MmapThreshold = -3, ArenaMax = -8;
    const double TrimSeconds = 2;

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
        SetOption(TrimThreshold, 256 << 20);

        // Each thread that has unpacked a picture would otherwise keep a heap of its own, with megabytes of room to spare.
        SetOption(ArenaMax, 1);

        FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder + 2, ReturnHoles);
    }

    /// <summary>
    /// Software drawing leaves tens of megabytes of holes in the heap. A level draws so much that its next picture, which needs
    /// that memory anew, would take a tenth of a second, so they are given back in the menu.
    /// </summary>
    static void ReturnHoles()
    {
        if (LevelController.Instance != null || Time.UnscaledNow < s_nextTrim) return;
        s_nextTrim = Time.UnscaledNow + TrimSeconds;
        Trim(bytesToKeep: 0);
    }

    [LibraryImport("libc.so.6", EntryPoint = "malloc_trim")]
    private static partial int Trim(nuint bytesToKeep);

    [LibraryImport("libc.so.6", EntryPoint = "mallopt")]
    private static partial int SetOption(int option, int value);
}
