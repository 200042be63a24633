using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// X11 reports separately that a display was connected or removed, and that its size or refresh rate has changed. SDL listens only to
/// the former, but then looks at all displays again. So it is told of the latter as if an unknown display had been removed.
/// </summary>
static unsafe partial class DisplayModes
{
    const int ModeChange = 0, ConnectionChange = 1, Removed = 1;
    const int ModeChanges = 2, ConnectionChanges = 4;

    /// <summary>The number that the reports have in this session.</summary>
    static int s_report = -1;

    public static void Watch(SDL_Window* window)
    {
        nint server = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_X11_DISPLAY_POINTER, 0);
        if (server == 0 || !NativeLibrary.TryLoad("libXrandr.so.2", out _) || !FindReports(server, out int first, out _)) return;
        s_report = first + 1;

        // A selection can only be ended and made anew, and SDL has made one.
        nuint desktop = FindDesktop(server);
        SelectReports(server, desktop, 0);
        SelectReports(server, desktop, ModeChanges | ConnectionChanges);
    }

    /// <summary>To be called with each report of X11 before SDL reads it.</summary>
    public static void Translate(nint e)
    {
        var report = (Report*)e;
        if (report->Type == s_report && report->Kind == ModeChange)
            (report->Kind, report->Output, report->Connection) = (ConnectionChange, 0, Removed);
    }

    [LibraryImport("libXrandr.so.2", EntryPoint = "XRRQueryExtension")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool FindReports(nint server, out int first, out int firstError);

    [LibraryImport("libXrandr.so.2", EntryPoint = "XRRSelectInput")]
    private static partial void SelectReports(nint server, nuint window, int kinds);

    [LibraryImport("libX11.so.6", EntryPoint = "XDefaultRootWindow")]
    private static partial nuint FindDesktop(nint server);

    /// <summary>XRROutputChangeNotifyEvent.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct Report
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Server;
        public nuint Window;
        public int Kind;
        public nuint Output;
        public nuint Controller;
        public nuint Mode;
        public ushort Rotation;
        public ushort Connection;
    }
}
