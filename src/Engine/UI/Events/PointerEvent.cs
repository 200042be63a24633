using System.Numerics;
using Engine.Input;
using Engine.Objects;
using Engine.UI.Painting;
using Engine.UI.Widgets;

namespace Engine.UI.Events;

/// <summary>
/// A finger or the mouse over the interface: what it touches, presses and drags. Handlers get the same instance from press to
/// release; the mouse's goes on after that, so don't keep it. Positions and distances are in window pixels.
/// </summary>
/// <param name="id">The number of the finger, or <see cref="Touch.MouseId"/>.</param>
public sealed class PointerEvent(int id)
{
    /// <summary>
    /// How much further the mouse may slip while it presses something. A slow hand does, and lists have the wheel.
    /// </summary>
    const int MouseSlip = 2;

    Graphic? m_pressedGraphic;

    /// <summary>Where the press met the graphic, in the graphic's own space.</summary>
    Vector2 m_pressedSpot;

    int m_dragThreshold;

    public int Id => id;

    public Vector2 Position { get; private set; }

    /// <summary>How far the pointer moved in this frame.</summary>
    public Vector2 Delta { get; internal set; }

    public Vector2 PressPosition { get; private set; }

    /// <summary>Where the press became a drag. A quick swipe has moved on by the time that it begins.</summary>
    public Vector2 DragStart { get; private set; }

    /// <summary>The wheel's steps in this frame.</summary>
    public Vector2 Wheel { get; private set; }

    public bool IsDown { get; private set; }

    public bool IsDragging { get; private set; }

    /// <summary>Set by <see cref="IDragPrepare"/>: the drag doesn't wait for the threshold.</summary>
    public bool DragsAtOnce { get; set; }

    /// <summary>The press or drag ended without the player meaning it.</summary>
    public bool IsCancelled { get; private set; }

    /// <summary>The graphic's object that lies under the pointer.</summary>
    public SceneObject? Over { get; private set; }

    /// <summary>What took the press.</summary>
    public SceneObject? Pressed { get; private set; }

    /// <summary>What is dragged, or will be once the pointer moves far enough.</summary>
    public SceneObject? Dragged { get; private set; }

    /// <summary>The press follows a click at the same place so soon that it is most likely one double click with it.</summary>
    public bool IsSecondClick { get; private set; }

    /// <summary>A handler has consumed the event; others may want to ignore it.</summary>
    public bool IsUsed { get; private set; }

    /// <summary>What is clicked if the pointer is released over it.</summary>
    internal SceneObject? ClickTarget { get; set; }

    /// <summary>The finger is lifted, but its state stays readable for this frame.</summary>
    internal bool IsLifted { get; private set; }

    /// <summary>How many pixels the pointer may move before its press becomes a drag.</summary>
    int Slip => Id == Touch.MouseId && ClickTarget != null ? MouseSlip * m_dragThreshold : m_dragThreshold;

    bool HoldsStill => Vector2.Distance(Position, PressPosition) < Slip;

    /// <summary>
    /// Where to look for what the pointer touches. A finger that holds still stays on the same spot of a button, even if
    /// the button shrinks or sinks under it.
    /// </summary>
    Vector2 Spot
    {
        get
        {
            if (!IsDown || m_pressedGraphic == null || !HoldsStill) return Position;
            var spot = m_pressedGraphic.Rect.ToScreen(m_pressedSpot);
            return Vector2.Distance(spot, Position) < MathF.Max(Slip, 1) ? spot : Position;
        }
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
        var handler = PointerHandlers.Find(action, from);
        if (handler != null) Send(action, handler);
        return handler;
    }

    internal void MoveTo(Vector2 position)
    {
        (Delta, Position) = (position - Position, position);
        var graphic = TouchTest.Find(Spot);
        PointAt(graphic != null ? graphic.Owner : null);
    }

    /// <summary>Sends exit and enter events, up to the common ancestor of the old and the new object.</summary>
    internal void PointAt(SceneObject? over)
    {
        var old = Over;
        if (ReferenceEquals(old, over)) return;
        Over = over;
        for (var o = old; !ReferenceEquals(o, null) && (over == null || !over.IsBelow(o)); o = o.Parent) Send(PointerAction.Exit, o);
        for (var o = over; !ReferenceEquals(o, null) && (ReferenceEquals(old, null) || !old.IsBelow(o)); o = o.Parent)
            Send(PointerAction.Enter, o);
    }

    internal void Turn(Vector2 wheel)
    {
        Wheel = wheel;
        SendUp(PointerAction.ScrollWheel, Over);
        Wheel = default;
    }

    internal void Press(Vector2 position, int dragThreshold, in Click lastClick)
    {
        ForgetPress();
        Position = position;
        MoveTo(position);
        (IsDown, IsCancelled, PressPosition, m_dragThreshold) = (true, false, position, dragThreshold);
        var graphic = Over != null ? Over.Get<Graphic>() : null;
        if (graphic != null && graphic.Rect.TryFromScreen(position, out var spot)) (m_pressedGraphic, m_pressedSpot) = (graphic, spot);

        TextInput.LeaveAt(Over);

        // Nobody presses on purpose what can't be seen yet, or has only just taken the place of what was clicked.
        var clickTarget = PointerHandlers.Find(PointerAction.Click, Over);
        IsSecondClick = lastClick.IsDoubledAt(position, dragThreshold);
        if ((IsSecondClick && !ReferenceEquals(clickTarget, lastClick.Target)) || UnreadScreens.Hide(Over)) return;
        ClickTarget = clickTarget;
        Dragged = PointerHandlers.Find(PointerAction.Drag, Over);
        Pressed = PointerHandlers.Find(PointerAction.Down, Over);
        if (Pressed == null) Pressed = clickTarget;
        Send(PointerAction.Down, Pressed);
        if (IsDown) Send(PointerAction.DragPrepare, Dragged);
    }

    /// <summary>For each move of a pressed pointer, which begins a drag once it has gone far enough.</summary>
    internal void Drag()
    {
        if (!IsDown || Dragged == null || Delta == default) return;
        if (!IsDragging)
        {
            if (!DragsAtOnce && HoldsStill) return;
            IsDragging = true;
            float way = MathF.Max(Vector2.Distance(PressPosition, Position), 1);
            DragStart = Vector2.Lerp(PressPosition, Position, MathF.Min(Slip / way, 1));
            if (Pressed != Dragged) EndPress();
            if (IsDragging) Send(PointerAction.BeginDrag, Dragged);
        }

        if (IsDragging) Send(PointerAction.Drag, Dragged);
    }

    /// <returns>The click, if it was one.</returns>
    internal Click? Release()
    {
        Click? click = null;
        if (IsDown)
        {
            // Cleared first, so that the release handlers can't cancel the press again.
            IsDown = false;
            Send(PointerAction.Up, Pressed);
            if (!IsCancelled) click = TryClick();
            if (IsDragging) Send(PointerAction.EndDrag, Dragged);
            ForgetPress();
        }

        Lift();
        return click;
    }

    internal void Cancel()
    {
        IsCancelled = true;
        if (!IsDown) return;
        IsDown = false;
        Send(PointerAction.Up, Pressed);
        if (IsDragging) Send(PointerAction.EndDrag, Dragged);
        ForgetPress();
        Lift();
    }

    Click? TryClick()
    {
        var target = PointerHandlers.Find(PointerAction.Click, Over);
        if (target == null || target != ClickTarget) return null;
        var click = new Click(target, Position);
        Send(PointerAction.Click, target);
        return click;
    }

    /// <summary>Cancels the press, because it has become the drag of another object.</summary>
    void EndPress()
    {
        IsCancelled = true;
        Send(PointerAction.Up, Pressed);
        (IsCancelled, Pressed, ClickTarget) = (false, null, null);
    }

    void ForgetPress()
    {
        (IsDown, IsDragging, DragsAtOnce, IsSecondClick) = (false, false, false, false);
        (Pressed, Dragged, ClickTarget, m_pressedGraphic) = (null, null, null, null);
    }

    /// <summary>A finger is gone after its release, the mouse stays where it is.</summary>
    void Lift()
    {
        if (Id == Touch.MouseId || IsLifted) return;
        IsLifted = true;
        for (var o = Over; o != null; o = o.Parent) Send(PointerAction.Exit, o);
    }
}
