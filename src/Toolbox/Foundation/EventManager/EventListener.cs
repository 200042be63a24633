/*
 * Lets a plain delegate receive events by reference, so that it can change the caller's struct; a
 * null delegate ignores them.
 */
namespace Foundation;

/// <summary>Wraps a delegate as an event handler.</summary>
public sealed class EventListener<T>(EventListener<T>.EventListenerDelegate? action) : IEventHandler<T> where T : struct, IEvent
{
    public delegate void EventListenerDelegate(ref T evt);

    public EventListenerDelegate? Action { get; } = action;

    public void OnEventReceived(ref T evt) => Action?.Invoke(ref evt);
}
