namespace Engine.UI.Events;

/// <summary>A press began and ended on the object.</summary>
public interface IPointerClick
{
    void OnPointerClick(PointerEvent e);
}
