namespace Engine.UI.Events;

/// <summary>The pressed pointer has moved further than the drag threshold.</summary>
public interface IBeginDrag
{
    void OnBeginDrag(PointerEvent e);
}
