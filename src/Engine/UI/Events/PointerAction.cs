namespace Engine.UI.Events;

/// <summary>What a pointer can do to an object. Components implement the interface of the like name.</summary>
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
