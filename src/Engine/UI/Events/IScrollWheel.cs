namespace Engine.UI.Events;

/// <summary>The wheel turned over the object by <see cref="PointerEvent.Wheel"/> steps.</summary>
public interface IScrollWheel
{
    void OnScrollWheel(PointerEvent e);
}
