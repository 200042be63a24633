namespace Foundation;

/// <summary>Hears a signal that carries no data.</summary>
public interface IEventHandler
{
    void OnEventReceived();
}
