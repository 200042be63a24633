using System.Numerics;
using Engine.Input;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>
/// The state of a finger or the mouse over the interface. Handlers get the same instance from press to release; it is reused
/// afterwards, so don't keep it. Positions and distances are in window pixels.
/// </summary>
public sealed class PointerEvent
{
    /// <summary>The number of the finger, or <see cref="Touch.MouseId"/>.</summary>
    public int Id { get; internal set; }

    public Vector2 Position { get; internal set; }

    /// <summary>How far the pointer moved in this frame.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; internal set; }

    /// <summary>Where the press became a drag. A quick swipe has moved on by the time that it begins.</summary>
    public Vector2 DragStart { get; internal set; }

    /// <summary>The wheel's steps in this frame.</summary>
    public Vector2 Wheel { get; internal set; }

    public bool IsDown { get; internal set; }

    public bool IsDragging { get; internal set; }

    /// <summary>Set by <see cref="IDragPrepare"/>: the drag doesn't wait for the threshold.</summary>
    public bool DragsAtOnce { get; set; }

    /// <summary>The press or drag ended without the player meaning it.</summary>
    public bool IsCancelled { get; internal set; }

    /// <summary>The graphic's object that lies under the pointer.</summary>
    public SceneObject? Over { get; internal set; }

    /// <summary>What took the press.</summary>
    public SceneObject? Pressed { get; internal set; }

    /// <summary>What is dragged, or will be once the pointer moves far enough.</summary>
    public SceneObject? Dragged { get; internal set; }

    /// <summary>The press follows a click at the same place so soon that it is most likely one double click with it.</summary>
    public bool IsSecondClick { get; internal set; }

    /// <summary>A handler has consumed the event; others may want to ignore it.</summary>
    public bool IsUsed { get; private set; }

    internal SceneObject? ClickTarget { get; set; }

    internal Graphic? PressedGraphic { get; set; }

    /// <summary>Where the press met the graphic, in the graphic's own space.</summary>
    internal Vector2 PressedSpot { get; set; }

    /// <summary>The finger is lifted, but its state stays readable for this frame.</summary>
    internal bool IsLifted { get; set; }

    /// <summary>The nearest object, from the given one up the tree, that has a running handler for the action.</summary>
    public static SceneObject? FindHandler(PointerAction action, SceneObject? from)
    {
        for (var o = from; o != null; o = o.Parent)
        {
            foreach (var component in o.Components)
            {
                if (component.IsActiveAndEnabled && PointerHandlers.Has(component, action)) return o;
            }
        }

        return null;
    }

    public void Use() => IsUsed = true;

    /// <summary>Calls all handlers for the action on one object. False if there are none.</summary>
    public bool Send(PointerAction action, SceneObject? to)
    {
        IsUsed = false;
        bool isHandled = false;
        for (int i = 0; to != null && i < to.Components.Length; i++)
        {
            var component = to.Components[i];
            if (!component.IsActiveAndEnabled || !PointerHandlers.Has(component, action)) continue;
            PointerHandlers.Call(component, action, this);
            isHandled = true;
        }

        return isHandled;
    }

    /// <summary>
    /// Calls the nearest handlers from the given object up the tree and returns the object that had them. A part that doesn't
    /// want a gesture passes it on to its parent this way.
    /// </summary>
    public SceneObject? SendUp(PointerAction action, SceneObject? from)
    {
        var handler = FindHandler(action, from);
        if (handler != null) Send(action, handler);
        return handler;
    }

    /// <summary>Back to the state of a pointer that presses nothing.</summary>
    internal void Forget()
    {
        (IsDown, IsDragging, DragsAtOnce, IsSecondClick) = (false, false, false, false);
        (Pressed, Dragged, ClickTarget, PressedGraphic) = (null, null, null, null);
    }
}
