namespace Engine.UI.Events;

/// <summary>What a pointer can do to an object; each action has an interface of the like name that components implement.</summary>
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
