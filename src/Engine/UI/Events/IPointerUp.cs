namespace Engine.UI.Events;

/// <summary>
/// The press that the object took is over, wherever the pointer is by now. It also ends when a drag of something else
/// begins, or when the input is held or cancelled; then <see cref="PointerEvent.IsCancelled"/> is set.
/// </summary>
public interface IPointerUp
{
    void OnPointerUp(PointerEvent e);
}
