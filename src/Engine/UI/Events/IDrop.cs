namespace Engine.UI.Events;

/// <summary>Something was dragged here and let go; <see cref="PointerEvent.Dragged"/> tells what.</summary>
public interface IDrop
{
    void OnDrop(PointerEvent e);
}
