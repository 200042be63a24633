namespace Foundation;

/// <summary>A separate event bus as an asset, so that scene components can be connected without code.</summary>
public sealed class EventManagerSO : DataAsset, IDisposable
{
    [Authored] int m_capacity = 4;

    EventManager? m_manager;

    public EventManager Manager => m_manager ??= new EventManager(m_capacity);

    public void SendEventExposed() => m_manager?.SendEvent();

    public void Dispose()
    {
        m_manager?.Dispose();
        m_manager = null;
    }
}
