namespace Engine.UI.Events;

/// <summary>The pointer came onto the object or something below it.</summary>
public interface IPointerEnter
{
    void OnPointerEnter(PointerEvent e);
}
