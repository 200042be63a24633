using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>Lets the player choose a number from a range by dragging a handle. Not interactable, it is a progress bar.</summary>
public class Slider : BarControl
{
    [Authored] float m_min;
    [Authored] float m_max = 1;
    [Authored] bool m_wholeNumbers;
    [Authored] float m_value;
    [Authored] Rect? m_fill;
    [Authored] Rect? m_handle;

    /// <summary>From the point of the handle that the finger holds to its middle, as a share of the way.</summary>
    float m_grip;

    /// <summary>Reaches from the start to the value. A picture that can be partly filled is filled instead.</summary>
    public Rect? Fill { get => m_fill; set { if (Set(ref m_fill, value)) Show(); } }

    /// <summary>Stands at the value; its parent is the track that it moves along.</summary>
    public Rect? Handle { get => m_handle; set { if (Set(ref m_handle, value)) Show(); } }

    public float Min { get => m_min; set { if (Set(ref m_min, value)) Value = m_value; } }

    public float Max { get => m_max; set { if (Set(ref m_max, value)) Value = m_value; } }

    public bool WholeNumbers { get => m_wholeNumbers; set { if (Set(ref m_wholeNumbers, value)) Value = m_value; } }

    /// <summary>Kept within the range, and rounded if only whole numbers are wanted.</summary>
    public float Value
    {
        get => m_value;
        set => Set(value, notify: true);
    }

    /// <summary>The value as a share of the range, from 0 to 1.</summary>
    public float NormalizedValue
    {
        get => m_max != m_min ? Math.Clamp((m_value - m_min) / (m_max - m_min), 0, 1) : 0;
        set => Value = m_min + (m_max - m_min) * value;
    }

    public void SetWithoutNotify(float value) => Set(value, notify: false);

    public override void OnEnable()
    {
        base.OnEnable();
        m_value = Fit(m_value);
        Show();
    }

    public override void OnPointerDown(PointerEvent e)
    {
        base.OnPointerDown(e);
        if (!IsInteractable) return;
        m_grip = 0;
        if (IsOnHandle(e)) m_grip = NormalizedValue - ShareAt(e);
        else NormalizedValue = ShareAt(e);
    }

    public override void OnDrag(PointerEvent e)
    {
        if (IsInteractable) NormalizedValue = ShareAt(e) + m_grip;
    }

    bool IsOnHandle(PointerEvent e) =>
        m_handle != null && m_handle.TryFromScreen(e.Position, out var point) && m_handle.Area.Contains(point);

    float ShareAt(PointerEvent e)
    {
        var track = m_handle != null ? m_handle.Parent : m_fill != null ? m_fill.Parent : Rect.Of(Owner);
        return ShareOf(track, e) ?? NormalizedValue;
    }

    float Fit(float value)
    {
        value = Math.Clamp(value, m_min, MathF.Max(m_min, m_max));
        return m_wholeNumbers ? MathF.Round(value) : value;
    }

    void Set(float value, bool notify)
    {
        if (!Set(ref m_value, Fit(value))) return;
        Show();
        if (notify) Changed.Invoke(m_value);
    }

    protected override void Show()
    {
        float share = NormalizedValue;
        if (m_handle != null) Direction.Span(m_handle, share, share);
        if (m_fill == null) return;
        var image = m_fill.Get<Image>();
        if (image != null && image.Fill != FillDirection.None) image.FillAmount = share;
        else Direction.Span(m_fill, 0, share);
    }
}
