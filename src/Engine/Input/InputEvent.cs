using System.Numerics;

namespace Engine.Input;

/// <summary>One input event, reported by the window or a test. Positions are pixels from the lower left.</summary>
public readonly record struct InputEvent(
    InputKind Kind, int Id = Touch.MouseId, Vector2 Position = default, Key Key = Key.None, string Text = "")
{
    /// <summary>Shift was down with this key. By the end of the frame it may have been released.</summary>
    public bool WithShift { get; init; }

    /// <summary>So was control, or the command key.</summary>
    public bool WithControl { get; init; }
}

public enum InputKind
{
    TouchBegan,
    TouchMoved,
    TouchEnded,
    TouchCancelled,

    /// <summary>The mouse moved with no button down.</summary>
    PointerMoved,

    /// <summary>The position holds the wheel's steps.</summary>
    Wheel,

    KeyDown,
    KeyUp,
    Text,

    /// <summary>An input method shows what it would type so far; empty once it has typed or given up.</summary>
    Composition,
}
