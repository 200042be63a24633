namespace Engine.Input;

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
