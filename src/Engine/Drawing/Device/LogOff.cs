using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Engine.Loop;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// When the player logs off or shuts down, Windows tells only the windows, and ends each program as soon as its window has answered.
/// SDL doesn't pass that on.
/// </summary>
static unsafe partial class LogOff
{
    const int EndSession = 0x16, WindowProcedure = -4;

    static nint s_next;

    /// <summary>From now on, the game shuts down before it answers.</summary>
    public static void Watch(SDL_Window* window)
    {
        if (!OperatingSystem.IsWindows()) return;
        nint handle = SDL_GetPointerProperty(SDL_GetWindowProperties(window), SDL_PROP_WINDOW_WIN32_HWND_POINTER, 0);
        s_next = SetWindowLongPtr(handle, WindowProcedure, (nint)(delegate* unmanaged[Stdcall]<nint, uint, nint, nint, nint>)&Receive);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvStdcall)])]
    static nint Receive(nint window, uint message, nint isEnding, nint reason)
    {
        if (message == EndSession && isEnding != 0)
        {
            App.Quit();
            App.Shutdown();
        }

        return CallWindowProc(s_next, window, message, isEnding, reason);
    }

    [LibraryImport("user32", EntryPoint = "SetWindowLongPtrW")]
    private static partial nint SetWindowLongPtr(nint window, int index, nint value);

    [LibraryImport("user32", EntryPoint = "CallWindowProcW")]
    private static partial nint CallWindowProc(nint procedure, nint window, uint message, nint first, nint second);
}
