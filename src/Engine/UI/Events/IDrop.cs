namespace Engine.UI.Events;

/// <summary>Something was dropped here; <see cref="PointerEvent.Dragged"/> tells what.</summary>
public interface IDrop
{
    void OnDrop(PointerEvent e);
}
