using Engine.Input;
using Engine.Loop;
using Engine.Objects;

namespace Engine.UI.Events;

/// <summary>
/// Dispatches input to the handlers of a scene's interface, in the input step of each frame. If several are running, only the
/// first one works. Disabling it cancels all presses and drags.
/// </summary>
public sealed partial class EventSystem : Component
{
    static readonly List<EventSystem> s_running = [];

    int m_heldFrame = -1;

    public static EventSystem? Current => s_running.Count > 0 ? s_running[0] : null;

    /// <summary>How many pixels a pressed pointer may move before it drags.</summary>
    [Authored] public int DragThreshold { get; set; } = 10;

    /// <summary>Whether a finger, or the mouse, is over any part of an interface that takes touches.</summary>
    public static bool IsPointerOverUi(int pointerId = Touch.MouseId)
    {
        var system = Current;
        if (system != null && system.Find(pointerId) is { } pointer) return pointer.Over != null;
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

    bool IsListening => m_heldFrame != Time.Frame && IsActiveAndEnabled;
}
