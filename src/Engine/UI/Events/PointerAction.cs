namespace Engine.UI.Events;

/// <summary>The kinds of pointer events. Components handle one by implementing the interface of the same name.</summary>
public enum PointerAction
{
    Down,
    Up,
    Click,
    Enter,
    Exit,
    DragPrepare,
    BeginDrag,
    Drag,
    EndDrag,
    Drop,
    ScrollWheel,
}
