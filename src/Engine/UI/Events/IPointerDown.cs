namespace Engine.UI.Events;

/// <summary>A finger or the mouse button went down on the object or on a descendant that didn't handle it.</summary>
public interface IPointerDown
{
    void OnPointerDown(PointerEvent e);
}
