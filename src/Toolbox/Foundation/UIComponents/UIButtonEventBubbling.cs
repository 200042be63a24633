using Engine.UI.Events;

namespace Foundation.UIComponents;

/// <summary>Forwards every press of this object's control to the parent.</summary>
public sealed class UIButtonEventBubbling : Component, IPointerDown, IPointerUp, IPointerClick
{
    void IPointerDown.OnPointerDown(PointerEvent e) => e.Send(PointerAction.Down, Owner.Parent);

    void IPointerUp.OnPointerUp(PointerEvent e) => e.Send(PointerAction.Up, Owner.Parent);

    void IPointerClick.OnPointerClick(PointerEvent e) => e.Send(PointerAction.Click, Owner.Parent);
}
