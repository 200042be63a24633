namespace Engine.UI.Events;

/// <summary>A press may turn into a drag of the object; the place to stop inertia and automatic scrolling.</summary>
public interface IDragPrepare
{
    void OnDragPrepare(PointerEvent e);
}
