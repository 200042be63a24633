namespace Engine.UI.Events;

/// <summary>The dragging pointer was let go.</summary>
public interface IEndDrag
{
    void OnEndDrag(PointerEvent e);
}
