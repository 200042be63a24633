using System.Numerics;
using Engine.Input;
using Engine.Logging;
using Engine.Loop;
using Engine.Objects;
using Engine.UI.Painting;

namespace Engine.UI.Events;

/// <summary>
/// Dispatches input to the handlers of a scene's interface, in the input step of each frame. If several are running, only the
/// first one works. Disabling it cancels all presses and drags.
/// </summary>
public sealed class EventSystem : Component
{
    /// <summary>Seconds after a click in which a press at the same place may be the second half of a double click.</summary>
    const double DoubleClickTime = 0.4;

    /// <summary>
    /// How much further the mouse may slip while it presses something. A slow hand does, and lists have the wheel.
    /// </summary>
    const int MouseSlip = 2;

    static readonly List<EventSystem> s_running = [];

    int m_heldFrame = -1;

    /// <summary>Of the last click.</summary>
    Vector2 m_clickPlace;
    double m_clickTime = double.MinValue;

    readonly List<PointerEvent> m_pointers = [];
    readonly Stack<PointerEvent> m_spare = new();
    SceneObject? m_selected;

    public static EventSystem? Current => s_running.Count > 0 ? s_running[0] : null;

    /// <summary>How many pixels a pressed pointer may move before it drags.</summary>
    [Authored] public int DragThreshold { get; set; } = 10;

    /// <summary>Null while the selected object is switched off.</summary>
    public SceneObject? Selected => m_selected != null && m_selected.IsActive ? m_selected : null;

    /// <summary>What took the last click; it may be destroyed meanwhile.</summary>
    public SceneObject? LastClicked { get; private set; }

    /// <summary>
    /// The player taps anywhere, as somebody does who has seen enough. The second half of a double click doesn't count: it was meant for
    /// the button that has started what they see.
    /// </summary>
    public static bool IsTapped => PlayerInput.Touches is [{ Phase: TouchPhase.Began } touch, ..]
        && (Current == null || !Current.IsSecondClick(touch.Position));

    bool IsListening => m_heldFrame != Time.Frame && IsActiveAndEnabled;

    /// <summary>Whether a finger, or the mouse, is over any part of an interface that takes touches.</summary>
    public static bool IsPointerOverUi(int pointerId = Touch.MouseId)
    {
        var system = Current;
        if (system != null && system.Find(pointerId) is { } pointer) return pointer.Over != null || pointer.IsSecondClick;
        foreach (var touch in PlayerInput.Touches)
        {
            if (touch.Id == pointerId) return TouchTest.Find(touch.Position) != null;
        }

        return pointerId == Touch.MouseId && PlayerInput.IsHovering && TouchTest.Find(PlayerInput.PointerPosition) != null;
    }

    /// <summary>
    /// Takes no input for the rest of this frame and cancels all presses, so that a tap in progress can't reach what is about to
    /// open.
    /// </summary>
    public void HoldInput()
    {
        m_heldFrame = Time.Frame;
        CancelPointers();
    }

    /// <summary>A press at that place would now be one double click with the last click.</summary>
    public bool IsSecondClick(Vector2 place) =>
        Time.UnscaledNow - m_clickTime < DoubleClickTime && Vector2.Distance(place, m_clickPlace) < DragThreshold;

    public override void OnEnable()
    {
        s_running.Add(this);
        FrameLoop.Add(FrameStep.Input, 0, TakeInput);
    }

    public override void OnDisable()
    {
        FrameLoop.Remove(FrameStep.Input, TakeInput);
        s_running.Remove(this);
        CancelPointers();
        foreach (var pointer in m_pointers) SetOver(pointer, null);
        m_pointers.Clear();
    }

    public void Select(SceneObject? o)
    {
        if (ReferenceEquals(o, m_selected)) return;
        var old = m_selected;
        m_selected = o;
        Dispatch(old, static (ISelect s) => s.OnDeselect());
        if (ReferenceEquals(o, m_selected)) Dispatch(o, static (ISelect s) => s.OnSelect());
    }

    void TakeInput()
    {
        if (Current != this) return;
        ForgetLiftedFingers();
        bool isMouseDown = false;
        foreach (var touch in PlayerInput.Touches)
        {
            if (!IsListening) return;
            isMouseDown |= touch.Id == Touch.MouseId;
            Follow(touch);
        }

        if (IsListening && !isMouseDown && PlayerInput.IsHovering) Hover();
        if (IsListening && PlayerInput.Wheel != default) Turn(PlayerInput.Wheel);
        if (IsListening) SendKeys();
    }

    PointerEvent? Find(int id)
    {
        foreach (var pointer in m_pointers)
        {
            if (pointer.Id == id) return pointer;
        }

        return null;
    }

    PointerEvent Open(int id)
    {
        if (Find(id) is { } known) return known;
        var pointer = m_spare.Count > 0 ? m_spare.Pop() : new PointerEvent();
        (pointer.Id, pointer.Over, pointer.IsLifted) = (id, null, false);
        m_pointers.Add(pointer);
        return pointer;
    }

    void ForgetLiftedFingers()
    {
        for (int i = m_pointers.Count - 1; i >= 0; i--)
        {
            if (!m_pointers[i].IsLifted) continue;
            m_spare.Push(m_pointers[i]);
            m_pointers.RemoveAt(i);
        }
    }

    void Follow(in Touch touch)
    {
        // A finger whose press was never seen, or was cancelled, is left alone until it comes down again.
        var pointer = touch.Phase == TouchPhase.Began ? Open(touch.Id) : Find(touch.Id);
        if (pointer == null) return;
        if (touch.Phase == TouchPhase.Began) (pointer.Position, pointer.IsDown) = (touch.Position, false);
        Move(pointer, touch.Position);
        switch (touch.Phase)
        {
            case TouchPhase.Began:
                Press(pointer);
                break;
            case TouchPhase.Ended:
                Drag(pointer);
                Release(pointer);
                break;
            case TouchPhase.Cancelled:
                Cancel(pointer);
                break;
            default:
                Drag(pointer);
                break;
        }
    }

    /// <summary>
    /// Objects that move under a resting mouse are noticed only every few frames: the hit test is the costliest part here.
    /// </summary>
    void Hover()
    {
        const int FramesBetweenHitTests = 8;
        var pointer = Open(Touch.MouseId);
        var position = PlayerInput.PointerPosition;
        if (pointer.Position != position || Time.Frame % FramesBetweenHitTests == 0) Move(pointer, position);
        else pointer.Delta = default;
    }

    void Turn(Vector2 wheel)
    {
        if (Find(Touch.MouseId) == null) Hover();
        var pointer = Open(Touch.MouseId);
        pointer.Wheel = wheel;
        pointer.SendUp(PointerAction.ScrollWheel, pointer.Over);
        pointer.Wheel = default;
    }

    void Move(PointerEvent pointer, Vector2 position)
    {
        pointer.Delta = position - pointer.Position;
        pointer.Position = position;
        var graphic = TouchTest.Find(SpotOf(pointer));
        SetOver(pointer, graphic != null ? graphic.Owner : null);
    }

    /// <summary>
    /// Where to look for what the pointer touches. A finger that holds still stays on the same spot of a button, even if
    /// the button shrinks or sinks under it.
    /// </summary>
    Vector2 SpotOf(PointerEvent pointer)
    {
        if (!pointer.IsDown || pointer.PressedGraphic == null || !HoldsStill(pointer)) return pointer.Position;
        var spot = pointer.PressedGraphic.Rect.ToScreen(pointer.PressedSpot);
        return Vector2.Distance(spot, pointer.Position) < MathF.Max(SlipOf(pointer), 1) ? spot : pointer.Position;
    }

    bool HoldsStill(PointerEvent pointer) => Vector2.Distance(pointer.Position, pointer.PressPosition) < SlipOf(pointer);

    int SlipOf(PointerEvent pointer) =>
        pointer.Id == Touch.MouseId && pointer.ClickTarget != null ? MouseSlip * DragThreshold : DragThreshold;

    /// <summary>Sends exit and enter events, up to the common ancestor of the old and the new object.</summary>
    static void SetOver(PointerEvent pointer, SceneObject? over)
    {
        var old = pointer.Over;
        if (ReferenceEquals(old, over)) return;
        pointer.Over = over;
        for (var o = old; !ReferenceEquals(o, null) && (over == null || !over.IsBelow(o)); o = o.Parent)
            pointer.Send(PointerAction.Exit, o);
        for (var o = over; !ReferenceEquals(o, null) && (ReferenceEquals(old, null) || !old.IsBelow(o)); o = o.Parent)
            pointer.Send(PointerAction.Enter, o);
    }

    void Press(PointerEvent pointer)
    {
        var over = pointer.Over;
        pointer.Forget();
        (pointer.IsDown, pointer.IsCancelled, pointer.PressPosition) = (true, false, pointer.Position);
        var graphic = over != null ? over.Get<Graphic>() : null;
        if (graphic != null && graphic.Rect.TryFromScreen(pointer.Position, out var spot))
            (pointer.PressedGraphic, pointer.PressedSpot) = (graphic, spot);

        LeaveSelected(over);

        // Nobody presses on purpose what can't be seen yet, or has only just taken the place of what was clicked.
        var clickTarget = PointerEvent.FindHandler(PointerAction.Click, over);
        pointer.IsSecondClick = IsSecondClick(pointer.Position);
        if ((pointer.IsSecondClick && !ReferenceEquals(clickTarget, LastClicked)) || UnreadScreens.Hide(over)) return;
        pointer.ClickTarget = clickTarget;
        pointer.Dragged = PointerEvent.FindHandler(PointerAction.Drag, over);
        pointer.Pressed = PointerEvent.FindHandler(PointerAction.Down, over);
        if (pointer.Pressed == null) pointer.Pressed = pointer.ClickTarget;
        pointer.Send(PointerAction.Down, pointer.Pressed);
        if (pointer.IsDown) pointer.Send(PointerAction.DragPrepare, pointer.Dragged);
    }

    void Drag(PointerEvent pointer)
    {
        if (!pointer.IsDown || pointer.Dragged == null || pointer.Delta == default) return;
        if (!pointer.IsDragging)
        {
            if (!pointer.DragsAtOnce && HoldsStill(pointer)) return;
            pointer.IsDragging = true;
            float way = MathF.Max(Vector2.Distance(pointer.PressPosition, pointer.Position), 1);
            pointer.DragStart = Vector2.Lerp(pointer.PressPosition, pointer.Position, MathF.Min(SlipOf(pointer) / way, 1));
            if (pointer.Pressed != pointer.Dragged) EndPress(pointer);
            if (pointer.IsDragging) pointer.Send(PointerAction.BeginDrag, pointer.Dragged);
        }

        if (pointer.IsDragging) pointer.Send(PointerAction.Drag, pointer.Dragged);
    }

    /// <summary>Cancels the press, because it has become the drag of another object.</summary>
    static void EndPress(PointerEvent pointer)
    {
        pointer.IsCancelled = true;
        pointer.Send(PointerAction.Up, pointer.Pressed);
        (pointer.IsCancelled, pointer.Pressed, pointer.ClickTarget) = (false, null, null);
    }

    void Release(PointerEvent pointer)
    {
        if (pointer.IsDown)
        {
            // Cleared first, so that the release handlers can't cancel the press again.
            pointer.IsDown = false;
            pointer.Send(PointerAction.Up, pointer.Pressed);
            if (!pointer.IsCancelled) ClickOrDrop(pointer);
            if (pointer.IsDragging) pointer.Send(PointerAction.EndDrag, pointer.Dragged);
            pointer.Forget();
        }

        Lift(pointer);
    }

    void ClickOrDrop(PointerEvent pointer)
    {
        var target = PointerEvent.FindHandler(PointerAction.Click, pointer.Over);
        if (target != null && target == pointer.ClickTarget)
        {
            (LastClicked, m_clickPlace, m_clickTime) = (target, pointer.Position, Time.UnscaledNow);
            pointer.Send(PointerAction.Click, target);
        }
        else if (pointer.IsDragging) pointer.SendUp(PointerAction.Drop, pointer.Over);
    }

    static void Cancel(PointerEvent pointer)
    {
        pointer.IsCancelled = true;
        if (!pointer.IsDown) return;
        pointer.IsDown = false;
        pointer.Send(PointerAction.Up, pointer.Pressed);
        if (pointer.IsDragging) pointer.Send(PointerAction.EndDrag, pointer.Dragged);
        pointer.Forget();
        Lift(pointer);
    }

    void CancelPointers()
    {
        for (int i = 0; i < m_pointers.Count; i++) Cancel(m_pointers[i]);
    }

    /// <summary>A finger is gone after its release, the mouse stays where it is.</summary>
    static void Lift(PointerEvent pointer)
    {
        if (pointer.Id == Touch.MouseId || pointer.IsLifted) return;
        pointer.IsLifted = true;
        for (var o = pointer.Over; o != null; o = o.Parent) pointer.Send(PointerAction.Exit, o);
    }

    /// <summary>A press anywhere else ends the selection.</summary>
    void LeaveSelected(SceneObject? pressed)
    {
        if (!ReferenceEquals(m_selected, null) && (pressed == null || !pressed.IsBelow(m_selected))) Select(null);
    }

    void SendKeys()
    {
        if (ReferenceEquals(m_selected, null)) return;
        if (PlayerInput.WasPressed(Key.Enter)) Dispatch(Selected, static (ISubmit s) => s.OnSubmit());
        if (PlayerInput.WasPressed(Key.Escape)) Dispatch(Selected, static (ICancel c) => c.OnCancel());
    }

    static void Dispatch<T>(SceneObject? o, Action<T> call) where T : class
    {
        for (int i = 0; o != null && i < o.Components.Length; i++)
        {
            var component = o.Components[i];
            if (component is not T handler || !component.IsActiveAndEnabled) continue;
            try { call(handler); }
            catch (Exception e) { EngineLog.CallbackFailed(component, typeof(T).Name, e); }
        }
    }
}

/// <summary>The object gained or lost the keyboard focus.</summary>
public interface ISelect
{
    void OnSelect();

    void OnDeselect();
}

/// <summary>Enter was pressed while the object was selected.</summary>
public interface ISubmit
{
    void OnSubmit();
}

/// <summary>Escape was pressed while the object was selected.</summary>
public interface ICancel
{
    void OnCancel();
}
