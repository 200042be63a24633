namespace Foundation;

/// <summary>Handles a signal that carries no data.</summary>
public interface IEventHandler
{
    void OnEventReceived();
}
