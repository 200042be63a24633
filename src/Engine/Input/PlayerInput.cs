using System.Numerics;
using System.Runtime.InteropServices;
using Engine.Loop;

namespace Engine.Input;

/// <summary>
/// The input state of this frame. The window and the test driver report events through <see cref="Report"/>; everything of one
/// frame becomes visible together when the frame begins.
/// </summary>
public static class PlayerInput
{
    static List<InputEvent> s_reported = [];
    static List<InputEvent> s_events = [];
    static readonly List<InputEvent> s_nextFrame = [];
    static readonly List<Touch> s_touches = [];
    static readonly HashSet<Key> s_down = [];
    static readonly HashSet<Key> s_pressed = [];

    /// <summary>The first finger or the pressed mouse; others don't count until it is gone. One that ended in this frame is included.</summary>
    public static ReadOnlySpan<Touch> Touches => CollectionsMarshal.AsSpan(s_touches);

    public static TapRhythm TapRhythm { get; private set; }

    /// <summary>The mouse, or the last finger.</summary>
    public static Vector2 PointerPosition { get; private set; }

    /// <summary>The position is that of a mouse, which points at things even while no button is down.</summary>
    public static bool IsHovering { get; private set; }

    public static Vector2 Wheel { get; private set; }

    /// <summary>What an input method is putting together, before it types it.</summary>
    public static string Composition { get; private set; } = "";

    /// <summary>This frame's input events in order, for code that must know whether a letter came before a key.</summary>
    public static ReadOnlySpan<InputEvent> Events => CollectionsMarshal.AsSpan(s_events);

    /// <summary>With Alt beside it, Control writes letters on many keyboards, such as "ą" with A, and "@" with Q.</summary>
    static bool IsCommanding => (IsDown(Key.Control) && !IsDown(Key.Alt)) || IsDown(Key.Command);

    public static bool IsDown(Key key) => s_down.Contains(key);

    /// <summary>The key went down in this frame, or repeated.</summary>
    public static bool WasPressed(Key key) => s_pressed.Contains(key);

    public static void Report(in InputEvent e) => s_reported.Add(e);

    /// <summary>Registered by the program's start, as the first thing of the input step.</summary>
    public static void Connect() => FrameLoop.Add(FrameStep.Input, -100, BeginFrame);

    internal static void BeginFrame()
    {
        Settle();
        (s_events, s_reported) = (s_reported, s_events);
        s_reported.Clear();
        for (int i = 0; i < s_events.Count; i++)
        {
            var e = s_events[i];
            if (MustWait(e)) s_nextFrame.Add(e);
            else Take(e);
            if (e.Kind == InputKind.KeyDown)
                s_events[i] = e with { WithShift = IsDown(Key.Shift), WithControl = IsCommanding };
        }

        s_reported.AddRange(s_nextFrame);
        s_nextFrame.Clear();
    }

    internal static void Reset()
    {
        s_reported.Clear();
        s_events.Clear();
        s_nextFrame.Clear();
        s_touches.Clear();
        s_down.Clear();
        Settle();
        (PointerPosition, IsHovering, Composition) = (default, false, "");
        TapRhythm = default;
    }

    /// <summary>Clears the per-frame input state.</summary>
    static void Settle()
    {
        s_pressed.Clear();
        Wheel = default;
        for (int i = s_touches.Count - 1; i >= 0; i--)
        {
            var touch = s_touches[i];
            if (touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled) s_touches.RemoveAt(i);
            else s_touches[i] = touch with { Phase = TouchPhase.Stationary, Delta = default };
        }
    }

    /// <summary>
    /// Defers events so that a touch's begin and end each get a frame, however quick the tap and however long the frame, and so that it
    /// begins where it came down. Pointer events after a deferred one are deferred too.
    /// </summary>
    static bool MustWait(in InputEvent e)
    {
        if (e.Kind is not (InputKind.TouchBegan or InputKind.TouchMoved or InputKind.TouchEnded
            or InputKind.TouchCancelled or InputKind.PointerMoved))
        {
            return false;
        }
        if (s_nextFrame.Count > 0) return true;
        foreach (var touch in s_touches)
        {
            bool isSame = touch.Id == e.Id;
            bool hasEnded = touch.Phase is TouchPhase.Ended or TouchPhase.Cancelled;
            if (e.Kind == InputKind.TouchBegan && hasEnded) return true;
            if (e.Kind != InputKind.TouchBegan && isSame && touch.Phase == TouchPhase.Began) return true;
        }

        return false;
    }

    static void Take(in InputEvent e)
    {
        switch (e.Kind)
        {
            case InputKind.TouchBegan:
                if (s_touches.Count == 0) s_touches.Add(new Touch(e.Id, TouchPhase.Began, e.Position, default));
                TapRhythm = TapRhythm.Next(e.Position);
                Point(e);
                break;
            case InputKind.TouchMoved:
                Change(e, TouchPhase.Moved);
                break;
            case InputKind.TouchEnded:
                Change(e, TouchPhase.Ended);
                break;
            case InputKind.TouchCancelled:
                Change(e, TouchPhase.Cancelled);
                break;
            case InputKind.PointerMoved:
                Point(e);
                break;
            case InputKind.Wheel:
                Wheel += e.Position;
                break;
            case InputKind.KeyDown:
                s_down.Add(e.Key);
                s_pressed.Add(e.Key);
                break;
            case InputKind.KeyUp:
                s_down.Remove(e.Key);
                break;
            case InputKind.Text:
                Composition = "";
                break;
            case InputKind.Composition:
                Composition = e.Text;
                break;
        }
    }

    static void Change(in InputEvent e, TouchPhase phase)
    {
        for (int i = 0; i < s_touches.Count; i++)
        {
            var touch = s_touches[i];
            if (touch.Id != e.Id) continue;

            s_touches[i] = new Touch(e.Id, phase, e.Position, touch.Delta + e.Position - touch.Position);
            Point(e);
            return;
        }
    }

    static void Point(in InputEvent e)
    {
        PointerPosition = e.Position;
        IsHovering = e.Id == Touch.MouseId;
    }
}
