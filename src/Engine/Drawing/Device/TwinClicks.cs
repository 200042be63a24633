using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// X11 reports each mouse button twice: for the mouse, and for the pointer that it moves. SDL recognizes the second report only while
/// the same button is still down, and would make two clicks of one where a window manager has held the reports back. This drops the
/// mouse's: only the pointer's names the button that the player means, who may have swapped them. Of a pen's two, SDL takes only the
/// pen's own.
/// </summary>
static unsafe class TwinClicks
{
    const int GenericEvent = 35, ButtonPress = 4, ButtonRelease = 5, Motion = 6;

    /// <summary>The device that moved last, and the last one that SDL took for a pen: it must come before it can press.</summary>
    static int s_moved, s_pen;

    public static void Drop()
    {
        if (!OperatingSystem.IsLinux()) return;
        SDL_SetX11EventHook(&IsWanted, 0);
        SDL_AddEventWatch(&NoticePen, 0);
    }

    /// <summary>Called while SDL handles the system's report, right after <see cref="IsWanted"/> has seen it.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool NoticePen(nint userdata, SDL_Event* e)
    {
        if (e->Type is SDL_EventType.SDL_EVENT_PEN_MOTION or SDL_EventType.SDL_EVENT_PEN_AXIS) s_pen = s_moved;
        return true;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool IsWanted(nint userdata, nint e)
    {
        var report = (Report*)e;
        if (report->Type != GenericEvent || report->Data == null) return true;
        if (report->Kind == Motion) s_moved = report->Data->Source;
        if (report->Kind is not (ButtonPress or ButtonRelease)) return true;

        // The steps of a wheel come as buttons 4 to 7. Of these, SDL drops the pointer's itself.
        var data = report->Data;
        return data->Device != data->Source || data->Source == s_pen || data->Button is >= 4 and <= 7;
    }

    /// <summary>XGenericEventCookie of Xlib.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct Report
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public int Extension;
        public int Kind;
        public uint Cookie;
        public ButtonData* Data;
    }

    /// <summary>The beginning of XIDeviceEvent.</summary>
    [StructLayout(LayoutKind.Sequential)]
    struct ButtonData
    {
        public int Type;
        public nuint Serial;
        public int IsSent;
        public nint Display;
        public int Extension;
        public int Kind;
        public nuint Time;
        public int Device;
        public int Source;
        public int Button;
    }
}
