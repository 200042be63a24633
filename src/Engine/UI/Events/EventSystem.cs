using System.Numerics;
using Engine.Input;
using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>
/// Dispatches input to the handlers of a scene's interface, in the input step of each frame. If several are running, only the
/// first one works. Disabling it cancels all presses and drags.
/// </summary>
public sealed class EventSystem : Component
{
    static readonly List<EventSystem> s_running = [];

    readonly List<PointerEvent> m_pointers = [];
    int m_heldFrame = -1;

    public static EventSystem? Current => s_running.Count > 0 ? s_running[0] : null;

    /// <summary>How many pixels a pressed pointer may move before it drags.</summary>
    [Authored] public int DragThreshold { get; set; } = 10;

    public Click LastClick { get; private set; }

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
    public bool IsSecondClick(Vector2 place) => LastClick.IsDoubledAt(place, DragThreshold);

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
        foreach (var pointer in m_pointers) pointer.PointAt(null);
        m_pointers.Clear();
    }

    void TakeInput()
    {
        if (Current != this) return;
        m_pointers.RemoveAll(static pointer => pointer.IsLifted);
        bool isMouseDown = false;
        foreach (var touch in PlayerInput.Touches)
        {
            if (!IsListening) return;
            isMouseDown |= touch.Id == Touch.MouseId;
            Follow(touch);
        }

        if (IsListening && !isMouseDown && PlayerInput.IsHovering) Hover();
        if (IsListening && PlayerInput.Wheel != default) Turn();
    }

    void Follow(in Touch touch)
    {
        if (touch.Phase == TouchPhase.Began)
        {
            Open(touch.Id).Press(touch.Position, DragThreshold, LastClick);
            return;
        }

        // A finger whose press was never seen, or was cancelled, is left alone until it comes down again.
        if (Find(touch.Id) is not { } pointer) return;
        pointer.MoveTo(touch.Position);
        if (touch.Phase == TouchPhase.Cancelled) pointer.Cancel();
        else pointer.Drag();
        if (touch.Phase == TouchPhase.Ended) LastClick = pointer.Release() ?? LastClick;
    }

    /// <summary>
    /// Objects that move under a resting mouse are noticed only every few frames: the hit test is the costliest part here.
    /// </summary>
    void Hover()
    {
        const int FramesBetweenHitTests = 8;
        var pointer = Open(Touch.MouseId);
        var position = PlayerInput.PointerPosition;
        if (pointer.Position != position || Time.Frame % FramesBetweenHitTests == 0) pointer.MoveTo(position);
        else pointer.Delta = default;
    }

    void Turn()
    {
        if (Find(Touch.MouseId) == null) Hover();
        Open(Touch.MouseId).Turn(PlayerInput.Wheel);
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
        var pointer = new PointerEvent(id);
        m_pointers.Add(pointer);
        return pointer;
    }

    void CancelPointers()
    {
        for (int i = 0; i < m_pointers.Count; i++) m_pointers[i].Cancel();
    }
}
