namespace Foundation;

/// <summary>Responds to the signals of an <see cref="EventManagerSO"/> with authored calls, while it is enabled.</summary>
public sealed class EventReactor : Component, IEventHandler
{
    [Authored] EventManagerSO m_eventManagerSO = null!;
    [Authored] AuthoredEvent m_response = new();

    public override void OnEnable() => m_eventManagerSO.Manager.AddListener(this);

    public override void OnDisable() => m_eventManagerSO.Manager.RemoveListener(this);

    public void OnEventReceived()
    {
        if (m_response.AuthoredCount > 0) m_response.Invoke();
    }
}
