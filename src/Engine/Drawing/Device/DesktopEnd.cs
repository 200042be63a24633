using System.Runtime.InteropServices;
using Engine.Logging;
using Engine.Loop;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// When the player logs off, or the desktop crashes, a Wayland connection just ends. SDL and libdecor can then wait for its next
/// event for ever, at full load. So another thread watches the connection, and ends the game.
/// </summary>
static unsafe partial class DesktopEnd
{
    const int WholeSecond = 1000;

    /// <summary>For an orderly end. Whoever waits longer is caught in one of those libraries.</summary>
    const int SecondsToEnd = 10;

    public static void Watch(SDL_Window* window)
    {
        nint display = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WAYLAND_DISPLAY_POINTER, 0);
        if (display == 0) return;
        int connection = GetConnection(display);
        new Thread(() => EndWith(connection)) { IsBackground = true, Name = "DesktopEnd" }.Start();
    }

    static void EndWith(int connection)
    {
        // No event is asked for: only the connection's end is always reported.
        var state = new PollState { File = connection };
        while (Poll(&state, 1, WholeSecond) <= 0)
            if (App.QuitRequested) return;
        EngineLog.Message("The desktop has ended.");
        App.Quit();
        Thread.Sleep(SecondsToEnd * WholeSecond);
        Environment.Exit(1);
    }

    [LibraryImport("libwayland-client.so.0", EntryPoint = "wl_display_get_fd")]
    private static partial int GetConnection(nint display);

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
}
