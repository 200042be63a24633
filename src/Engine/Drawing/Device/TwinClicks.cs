using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// X11 reports each mouse button twice: for the mouse, and for the pointer that it moves. SDL recognizes the second report only while
/// the button is still down, and would make two clicks of one where a window manager has held the reports back. This drops the second.
/// </summary>
static unsafe class TwinClicks
{
    const int GenericEvent = 35, ButtonPress = 4, ButtonRelease = 5;

    static (nuint Time, int Button) s_lastPress, s_lastRelease;

    public static void Drop()
    {
        if (OperatingSystem.IsLinux()) SDL_SetX11EventHook(&IsNew, 0);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool IsNew(nint userdata, nint e)
    {
        var report = (Report*)e;
        if (report->Type != GenericEvent || report->Data == null) return true;
        return report->Kind switch
        {
            ButtonPress => IsNew(report->Data, ref s_lastPress),
            ButtonRelease => IsNew(report->Data, ref s_lastRelease),
            _ => true,
        };
    }

    /// <summary>
    /// Twins bear the same time, in milliseconds. So do several steps of a wheel, which come as buttons 4 to 7; SDL counts them right.
    /// </summary>
    static bool IsNew(ButtonData* data, ref (nuint, int) last)
    {
        var click = (data->Time, data->Button);
        if (click == last && data->Button is < 4 or > 7) return false;
        last = click;
        return true;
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
