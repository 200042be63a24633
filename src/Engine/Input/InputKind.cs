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
}
