namespace Engine.UI.Events;

/// <summary>A finger or the mouse button went down on the object or on something below it that didn't take it.</summary>
public interface IPointerDown
{
    void OnPointerDown(PointerEvent e);
}
