namespace Engine.UI.Events;

/// <summary>A press may turn into a drag of the object. What moves by itself stops here.</summary>
public interface IDragPrepare
{
    void OnDragPrepare(PointerEvent e);
}
