namespace Engine.UI.Events;

/// <summary>The dragging pointer was released.</summary>
public interface IEndDrag
{
    void OnEndDrag(PointerEvent e);
}
