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
        PointerAction.ScrollWheel => component is IScrollWheel,
        _ => false,
    };

    /// <summary>The nearest object, from the given one up the tree, that has a running handler for the action.</summary>
    public static SceneObject? Find(PointerAction action, SceneObject? from)
    {
        for (var o = from; o != null; o = o.Parent)
        {
            foreach (var component in o.Components)
            {
                if (component.IsActiveAndEnabled && Has(component, action)) return o;
            }
        }

        return null;
    }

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
                case PointerAction.ScrollWheel: ((IScrollWheel)component).OnScrollWheel(e); break;
            }
        }
        catch (Exception cause) { EngineLog.CallbackFailed(component, "OnPointer" + action, cause); }
    }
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
    ScrollWheel,
}

/// <summary>A finger or the mouse button went down on the object or on a descendant that didn't handle it.</summary>
public interface IPointerDown
{
    void OnPointerDown(PointerEvent e);
}

/// <summary>
/// The press that the object took is over, wherever the pointer is by now. It also ends when a drag of something else
/// begins, or when the input is held or cancelled; then <see cref="PointerEvent.IsCancelled"/> is set.
/// </summary>
public interface IPointerUp
{
    void OnPointerUp(PointerEvent e);
}

/// <summary>A press began and ended on the object.</summary>
public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);
}

/// <summary>The pointer came onto the object or something below it.</summary>
public interface IPointerEnter
{
    void OnPointerEnter(PointerEvent e);
}

/// <summary>The pointer left the object and all below it, or the finger was lifted.</summary>
public interface IPointerExit
{
    void OnPointerExit(PointerEvent e);
}

/// <summary>A press may turn into a drag of the object; the place to stop inertia and automatic scrolling.</summary>
public interface IDragPrepare
{
    void OnDragPrepare(PointerEvent e);
}

/// <summary>The pressed pointer has moved further than the drag threshold.</summary>
public interface IBeginDrag
{
    void OnBeginDrag(PointerEvent e);
}

/// <summary>The dragging pointer moved. Only objects with this handler can be dragged.</summary>
public interface IDrag
{
    void OnDrag(PointerEvent e);
}

/// <summary>The dragging pointer was released.</summary>
public interface IEndDrag
{
    void OnEndDrag(PointerEvent e);
}

/// <summary>The wheel turned over the object by <see cref="PointerEvent.Wheel"/> steps.</summary>
public interface IScrollWheel
{
    void OnScrollWheel(PointerEvent e);
}
