using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>A control that raises an event when it is clicked.</summary>
public class Button : Control, IPointerClick, ISubmit
{
    /// <summary>Raised by a click while the button is interactable.</summary>
    [Authored] public AuthoredEvent Clicked { get; } = new();

    public virtual void OnPointerClick(PointerEvent e) => Click();

    public virtual void OnSubmit() => Click();

    /// <summary>What a click does, unless the button is disabled.</summary>
    [Callable]
    public void Click()
    {
        if (IsActiveAndEnabled && IsInteractable) Clicked.Invoke();
    }
}
