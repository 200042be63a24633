namespace Foundation;

/// <summary>Handles a signal that carries no data.</summary>
public interface IEventHandler
{
    void OnEventReceived();
}

/// <summary>Handles one kind of event; it may read and change the sender's own value.</summary>
public interface IEventHandler<T> where T : struct, IEvent
{
    void OnEventReceived(ref T evt);
}

/// <summary>An event, as a small struct. A handler that sets it consumed stops it from reaching later handlers.</summary>
public interface IEvent
{
    bool IsConsumed { get; }
}
