using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Logging;
using Engine.Loop;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// Ends the game in order when its Linux desktop ends, because the player logs off or it has crashed. Nobody tells the window: the
/// connection just breaks.
/// </summary>
static unsafe partial class DesktopEnd
{
    const string HasEnded = "The desktop has ended.";
    const int Forever = -1;

    /// <summary>Error codes of X11.</summary>
    const byte BadWindow = 3, BadDrawable = 9;

    /// <summary>The game's window, as X11 knows it.</summary>
    static nuint s_window;

    /// <summary>Called as soon as the connection stands: SDL may already wait for ever when it opens the window.</summary>
    public static void Watch()
    {
        nint wayland = SDL_GetPointerProperty(SDL_GetGlobalProperties(), SDL_PROP_GLOBAL_VIDEO_WAYLAND_WL_DISPLAY_POINTER, 0);
        if (wayland != 0) WatchWayland(GetConnection(wayland));
        if (SDL_GetCurrentVideoDriver() != "x11") return;
        SetEndHandler(&OnX11End);
        SetErrorHandler(&OnX11Error);
    }

    /// <summary>The game also ends when something else has closed its window without asking it.</summary>
    public static void Watch(SDL_Window* window) =>
        s_window = (nuint)SDL_GetNumberProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_X11_WINDOW_NUMBER, 0);

    /// <summary>SDL and libdecor may wait for the next event of a broken connection for ever, so another thread looks at it.</summary>
    static void WatchWayland(int connection) =>
        new Thread(() => AwaitEnd(connection)) { IsBackground = true, Name = nameof(DesktopEnd) }.Start();

    static void AwaitEnd(int connection)
    {
        // No event is asked for: only the connection's end is always reported.
        var state = new PollState { File = connection };
        while (Poll(&state, 1, Forever) < 0) Thread.Sleep(1);
        EngineLog.Message(HasEnded);
        App.Quit();
    }

    /// <summary>Called in the middle of whatever needed the connection. As soon as this returns, Xlib ends the program.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnX11End(nint display)
    {
        EngineLog.Message(HasEnded);
        App.Quit();
        App.Save();
        return 0;
    }

    /// <summary>
    /// Left alone, Xlib would end the program on the spot. Mostly another program's window is gone, such as one from which something
    /// is dragged over the game, and that is no reason to end.
    /// </summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static int OnX11Error(nint display, X11Error* error)
    {
        EngineLog.Warning($"The desktop has refused request {error->Request} with error {error->Code}.");
        if (error->Code is BadWindow or BadDrawable && error->Resource == s_window) App.Quit();
        return 0;
    }

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_fd")]
    private static partial int GetConnection(nint display);

    [LibraryImport("libX11.so.6", EntryPoint = "XSetIOErrorHandler")]
    private static partial nint SetEndHandler(delegate* unmanaged[Cdecl]<nint, int> handler);

    [LibraryImport("libX11.so.6", EntryPoint = "XSetErrorHandler")]
    private static partial nint SetErrorHandler(delegate* unmanaged[Cdecl]<nint, X11Error*, int> handler);

    [LibraryImport("libc", EntryPoint = "poll")]
    private static partial int Poll(PollState* states, nuint count, int milliseconds);

    /// <summary>pollfd.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct PollState
    {
        public int File;
        public short Asked;
        public short Seen;
    }

    /// <summary>XErrorEvent.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct X11Error
    {
        public int Type;
        public nint Display;
        public nuint Resource, Serial;
        public byte Code, Request, MinorRequest;
    }
}
