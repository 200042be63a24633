namespace Engine.UI.Events;

/// <summary>The pointer left the object and all below it, or the finger was lifted.</summary>
public interface IPointerExit
{
    void OnPointerExit(PointerEvent e);
}
