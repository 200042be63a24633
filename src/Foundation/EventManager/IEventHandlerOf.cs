namespace Foundation;

/// <summary>Handles one kind of event; it may read and change the sender's own value.</summary>
public interface IEventHandler<T> where T : struct, IEvent
{
    void OnEventReceived(ref T evt);
}
