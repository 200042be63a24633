using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>A scrollbar: the handle's length and position show the visible part of the content.</summary>
public class Scrollbar : BarControl
{
    const float ShortestHandle = 0.05f;

    [Authored] Rect m_handle = null!;
    [Authored] float m_value;
    [Authored] float m_size = 0.2f;

    float m_grip;

    /// <summary>The part that is dragged; its parent is the track.</summary>
    public Rect Handle { get => m_handle; set { if (Set(ref m_handle, value)) Show(); } }

    /// <summary>From 0 at the start to 1 at the end.</summary>
    public float Value
    {
        get => m_value;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (value == m_value) return;
            SetWithoutNotify(value);
            Changed.Invoke(value);
        }
    }

    /// <summary>How much of the whole the handle stands for, from 0 to 1.</summary>
    public float Size { get => m_size; set { if (Set(ref m_size, Math.Clamp(value, 0, 1))) Show(); } }

    float HandleSize => MathF.Max(m_size, ShortestHandle);

    public void SetWithoutNotify(float value)
    {
        if (Set(ref m_value, Math.Clamp(value, 0, 1))) Show();
    }

    public override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    /// <summary>A press beside the handle brings it there.</summary>
    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsInteractable || ShareOf(m_handle.Parent, e) is not { } share) return;
        float start = m_value * (1 - HandleSize);
        m_grip = share >= start && share <= start + HandleSize ? share - start : HandleSize / 2;
        MoveTo(share);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (IsInteractable && ShareOf(m_handle.Parent, e) is { } share) MoveTo(share);
    }

    void MoveTo(float share)
    {
        if (HandleSize < 1) Value = (share - m_grip) / (1 - HandleSize);
    }

    protected override void Show()
    {
        if (m_handle == null) return;
        float start = m_value * (1 - HandleSize);
        Direction.Span(m_handle, start, start + HandleSize);
    }
}
