namespace Engine.UI.Events;

/// <summary>The dragging pointer moved. Only objects with this handler can be dragged.</summary>
public interface IDrag
{
    void OnDrag(PointerEvent e);
}
