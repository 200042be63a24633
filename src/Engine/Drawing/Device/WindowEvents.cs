using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Input;
using Engine.Loop;
using SDL;
using static SDL.SDL3;

namespace Engine.Drawing;

/// <summary>
/// Passes the system's events on: input to <see cref="PlayerInput"/>, and what happens to the window to <see cref="App"/>.
/// </summary>
/// <param name="resized">The window has another size, or another display.</param>
sealed unsafe class WindowEvents(Action resized, WindowPlace place)
{
    const uint First = (uint)SDL_EventType.SDL_EVENT_FIRST, Last = (uint)SDL_EventType.SDL_EVENT_LAST;

    /// <summary>The place in the list is the finger's number. A lifted one leaves its place free, without an id.</summary>
    readonly List<(SDL_FingerID Id, Vector2 Position)> m_fingers = [];

    Vector2 m_mouse;
    bool m_mouseIsDown;

    public void Report()
    {
        SDL_Event e;
        while (SDL_PeepEvents(&e, 1, SDL_EventAction.SDL_GETEVENT, First, Last) > 0) Report(e);
    }

    void Report(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_QUIT when !OperatingSystem.IsMacOS():
                App.Quit();
                break;
            // On macOS, players close the game with Command+Q, which comes as the former.
            case SDL_EventType.SDL_EVENT_QUIT or SDL_EventType.SDL_EVENT_WINDOW_CLOSE_REQUESTED:
                App.Close();

                // What the game asks would go unseen in a minimized one.
                if (!App.QuitRequested) GameWindow.Current?.Raise();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_PIXEL_SIZE_CHANGED:
                // What is pressed now isn't under the mouse or the finger any more.
                CancelTouches();
                resized();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED when VideoDriver.IsWayland:
            case SDL_EventType.SDL_EVENT_DISPLAY_CURRENT_MODE_CHANGED:
            case SDL_EventType.SDL_EVENT_DISPLAY_USABLE_BOUNDS_CHANGED:
            case SDL_EventType.SDL_EVENT_DISPLAY_REMOVED:
                resized();
                place.IsDue = true;
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_CHANGED:
            case SDL_EventType.SDL_EVENT_WINDOW_DISPLAY_SCALE_CHANGED:
            case SDL_EventType.SDL_EVENT_WINDOW_SAFE_AREA_CHANGED:
                resized();
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_GAINED:
                // .NET reads the system's time zone only once, and the player may have travelled meanwhile.
                TimeZoneInfo.ClearCachedData();
                App.SetFocus(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_FOCUS_LOST:
                CancelTouches();
                App.SetFocus(false);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED:
                App.SetPaused(true);
                break;
            case SDL_EventType.SDL_EVENT_WINDOW_RESTORED:
            case SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED:
                App.SetPaused(false);
                break;
            case SDL_EventType.SDL_EVENT_LOW_MEMORY:
                App.ReportLowMemory();
                break;
            // A link dragged onto the window. macOS also hands over an opened link as a dropped file.
            case SDL_EventType.SDL_EVENT_DROP_TEXT or SDL_EventType.SDL_EVENT_DROP_FILE:
                ReportDrop(Marshal.PtrToStringUTF8((nint)e.drop.data));
                break;
            default:
                ReportInput(e);
                break;
        }
    }

    void ReportInput(in SDL_Event e)
    {
        switch (e.Type)
        {
            case SDL_EventType.SDL_EVENT_KEY_DOWN:
                ReportKey(InputKind.KeyDown, e.key);
                break;
            case SDL_EventType.SDL_EVENT_KEY_UP:
                ReportKey(InputKind.KeyUp, e.key);
                break;
            case SDL_EventType.SDL_EVENT_TEXT_EDITING:
                PlayerInput.Report(new InputEvent(InputKind.Composition, Text: Marshal.PtrToStringUTF8((nint)e.edit.text) ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_TEXT_INPUT:
                PlayerInput.Report(new InputEvent(InputKind.Text, Text: Marshal.PtrToStringUTF8((nint)e.text.text) ?? ""));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_DOWN when e.button.button == 1:
                m_mouseIsDown = true;
                ReportMouse(InputKind.TouchBegan, FromWindow(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_BUTTON_UP when e.button.button == 1 && m_mouseIsDown:
                m_mouseIsDown = false;
                ReportMouse(InputKind.TouchEnded, FromWindow(e.button.x, e.button.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_MOTION:
                ReportMouse(m_mouseIsDown ? InputKind.TouchMoved : InputKind.PointerMoved, FromWindow(e.motion.x, e.motion.y));
                break;
            case SDL_EventType.SDL_EVENT_MOUSE_WHEEL:
                PlayerInput.Report(new InputEvent(InputKind.Wheel, Position: new Vector2(e.wheel.x, e.wheel.y)));
                break;
            case SDL_EventType.SDL_EVENT_FINGER_DOWN:
                ReportFinger(InputKind.TouchBegan, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_MOTION:
                ReportFinger(InputKind.TouchMoved, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_UP:
                ReportFinger(InputKind.TouchEnded, e.tfinger);
                break;
            case SDL_EventType.SDL_EVENT_FINGER_CANCELED:
                ReportFinger(InputKind.TouchCancelled, e.tfinger);
                break;
        }
    }

    void CancelTouches()
    {
        if (m_mouseIsDown) ReportMouse(InputKind.TouchCancelled, m_mouse);
        m_mouseIsDown = false;
        for (int i = 0; i < m_fingers.Count; i++)
        {
            if (m_fingers[i].Id == default) continue;
            PlayerInput.Report(new InputEvent(InputKind.TouchCancelled, i, m_fingers[i].Position));
        }
    }

    void ReportMouse(InputKind kind, Vector2 position)
    {
        m_mouse = position;
        PlayerInput.Report(new InputEvent(kind, Touch.MouseId, position));
    }

    void ReportFinger(InputKind kind, in SDL_TouchFingerEvent e)
    {
        // macOS also reports the fingers on a trackpad, which only move the mouse.
        if (SDL_GetTouchDeviceType(e.touchID) is SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_ABSOLUTE
            or SDL_TouchDeviceType.SDL_TOUCH_DEVICE_INDIRECT_RELATIVE)
        {
            return;
        }

        int place = FindFinger(e.fingerID);
        if (place < 0) place = FindFinger(default);
        if (place < 0)
        {
            place = m_fingers.Count;
            m_fingers.Add(default);
        }

        var position = new Vector2(e.x, 1 - e.y) * Screen.Size;
        PlayerInput.Report(new InputEvent(kind, place, position));
        bool isLifted = kind is InputKind.TouchEnded or InputKind.TouchCancelled;
        m_fingers[place] = isLifted ? default : (e.fingerID, position);
    }

    int FindFinger(SDL_FingerID id)
    {
        for (int i = 0; i < m_fingers.Count; i++)
        {
            if (m_fingers[i].Id == id) return i;
        }

        return -1;
    }

    static void ReportDrop(string? text)
    {
        if (Uri.TryCreate(text, UriKind.Absolute, out var uri) && !uri.IsFile) App.OpenLink(uri.AbsoluteUri);
    }

    static void ReportKey(InputKind kind, in SDL_KeyboardEvent e)
    {
        if (KeyNames.Find(e.key) is var key and not Key.None) PlayerInput.Report(new InputEvent(kind, Key: key));
    }

    static Vector2 FromWindow(float x, float y) => new(x * Screen.Density, Screen.Height - y * Screen.Density);
}
