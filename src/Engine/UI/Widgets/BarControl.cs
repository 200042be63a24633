using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>Base of the controls whose value is dragged along a track.</summary>
public abstract class BarControl : Control, IDragPrepare, IDrag
{
    [Authored] BarDirection m_direction;

    /// <summary>Raised by every change that is not made silently.</summary>
    [Authored] public AuthoredEvent<float> Changed { get; } = new();

    public BarDirection Direction { get => m_direction; set { if (Set(ref m_direction, value)) Show(); } }

    /// <summary>A bar has no other use for a press, so it follows the finger from the first pixel.</summary>
    public virtual void OnDragPrepare(PointerEvent e) => e.DragsAtOnce = true;

    public abstract void OnDrag(PointerEvent e);

    /// <summary>Moves the bar's parts to its value.</summary>
    protected abstract void Show();

    /// <summary>How far along the track the pointer is; null without a track, or if the pointer misses its plane.</summary>
    protected float? ShareOf(Rect? track, PointerEvent e) =>
        track != null && track.TryFromScreen(e.Position, out var point) ? m_direction.ShareOf(track, point) : null;
}
