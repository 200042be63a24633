using Engine.Logging;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>Maps each pointer action to its handler interface.</summary>
static class PointerHandlers
{
    public static bool Has(Component component, PointerAction action) => action switch
    {
        PointerAction.Down => component is IPointerDown,
        PointerAction.Up => component is IPointerUp,
        PointerAction.Click => component is IPointerClick,
        PointerAction.Enter => component is IPointerEnter,
        PointerAction.Exit => component is IPointerExit,
        PointerAction.DragPrepare => component is IDragPrepare,
        PointerAction.BeginDrag => component is IBeginDrag,
        PointerAction.Drag => component is IDrag,
        PointerAction.EndDrag => component is IEndDrag,
        PointerAction.Drop => component is IDrop,
        PointerAction.ScrollWheel => component is IScrollWheel,
        _ => false,
    };

    public static void Call(Component component, PointerAction action, PointerEvent e)
    {
        try
        {
            switch (action)
            {
                case PointerAction.Down: ((IPointerDown)component).OnPointerDown(e); break;
                case PointerAction.Up: ((IPointerUp)component).OnPointerUp(e); break;
                case PointerAction.Click: ((IPointerClick)component).OnPointerClick(e); break;
                case PointerAction.Enter: ((IPointerEnter)component).OnPointerEnter(e); break;
                case PointerAction.Exit: ((IPointerExit)component).OnPointerExit(e); break;
                case PointerAction.DragPrepare: ((IDragPrepare)component).OnDragPrepare(e); break;
                case PointerAction.BeginDrag: ((IBeginDrag)component).OnBeginDrag(e); break;
                case PointerAction.Drag: ((IDrag)component).OnDrag(e); break;
                case PointerAction.EndDrag: ((IEndDrag)component).OnEndDrag(e); break;
                case PointerAction.Drop: ((IDrop)component).OnDrop(e); break;
                case PointerAction.ScrollWheel: ((IScrollWheel)component).OnScrollWheel(e); break;
            }
        }
        catch (Exception cause) { EngineLog.CallbackFailed(component, "OnPointer" + action, cause); }
    }
}

/// <summary>Something was dropped here; <see cref="PointerEvent.Dragged"/> tells what.</summary>
public interface IDrop
{
    void OnDrop(PointerEvent e);
}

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
