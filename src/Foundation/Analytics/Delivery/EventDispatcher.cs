namespace Foundation;

/// <summary>Base of the per-platform dispatchers, which store events and deliver them to the collector.</summary>
public abstract class EventDispatcher(EventSerializer serializer)
{
    protected EventSerializer Serializer { get; } = serializer;

    /// <summary>Reads the event before it returns; the event must not be used afterwards.</summary>
    public abstract void Dispatch(AnalyticsEvent evt);

    /// <summary>Late in every frame.</summary>
    public virtual void OnUpdate() { }

    public virtual void OnFocus(bool hasFocus) { }

    /// <summary>The events of the game's start have been dispatched.</summary>
    public virtual void OnAfterSendStartEvents() { }

    /// <summary>Delivers what is held as soon as possible.</summary>
    public virtual void Flush() { }
}
