using Engine.Objects;
using Engine.UI.Events;

namespace Engine.UI.Widgets;

/// <summary>Does something when it is clicked.</summary>
public class Button : Control, IPointerClick, ISubmit
{
    /// <summary>Told of a click while the button can be used.</summary>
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
