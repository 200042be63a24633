using Engine.Objects;
using Engine.UI.Events;

namespace Foundation.UIComponents;

/// <summary>Lets the parent feel every press of the control on this object, too.</summary>
public sealed class UIButtonEventBubbling : Component, IPointerDown, IPointerUp, IPointerClick
{
    void IPointerDown.OnPointerDown(PointerEvent e) => e.Send(PointerAction.Down, Owner.Parent);

    void IPointerUp.OnPointerUp(PointerEvent e) => e.Send(PointerAction.Up, Owner.Parent);

    void IPointerClick.OnPointerClick(PointerEvent e) => e.Send(PointerAction.Click, Owner.Parent);
}
