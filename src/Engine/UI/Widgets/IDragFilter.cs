using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>Sees each step of a drag before a <see cref="ScrollView"/> does, and decides whether the view follows it.</summary>
public interface IDragFilter
{
    bool Begin(PointerEvent e);

    bool Move(PointerEvent e);

    bool End(PointerEvent e);

    /// <summary>The view was disabled, possibly in the middle of a drag.</summary>
    void Cancel();
}
