using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>Which of its drivers SDL opens the window with. What the player has set in SDL_VIDEO_DRIVER holds.</summary>
static class VideoDriver
{
    /// <summary>Nobody will see the window: it belongs to a test.</summary>
    public static bool IsUnseen { get; private set; }

    public static bool IsWayland => SDL_GetCurrentVideoDriver() == "wayland";

    /// <summary>To be called before SDL's video is initialized.</summary>
    public static void Choose()
    {
        string? wanted = SDL_GetHint(SDL_HINT_VIDEO_DRIVER);
        IsUnseen = wanted == "offscreen";

        // Only on Linux that one can draw; elsewhere a window that is never shown stands in for it.
        if (IsUnseen && !OperatingSystem.IsLinux())
            SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, null, SDL_HintPriority.SDL_HINT_OVERRIDE);
        if (wanted == null && LacksTitleBar()) SDL_SetHint(SDL_HINT_VIDEO_DRIVER, "x11,wayland"u8);
    }

    /// <summary>Many Wayland desktops leave the title bar to the program, for which SDL needs libdecor. X11 programs get one.</summary>
    static bool LacksTitleBar()
    {
        if (!OperatingSystem.IsLinux() || Environment.GetEnvironmentVariable("WAYLAND_DISPLAY") == null) return false;
        if (!NativeLibrary.TryLoad("libdecor-0.so.0", out nint library)) return true;
        NativeLibrary.Free(library);
        return false;
    }
}
