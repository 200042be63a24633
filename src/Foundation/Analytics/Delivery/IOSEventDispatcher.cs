namespace Foundation;

/// <summary>The dispatcher for iOS: uploads over HTTP on its own schedule, and ignores flush requests.</summary>
public sealed class IOSEventDispatcher(EventSerializer serializer, CollectorSettings collector, string rootFolder)
    : EventDispatcher(serializer)
{
    readonly HttpEventDispatcherV2 m_fallbackDispatcher = new(serializer, collector, rootFolder);

    public override void Dispatch(AnalyticsEvent evt) => m_fallbackDispatcher.Dispatch(evt);

    public override void OnUpdate() => m_fallbackDispatcher.OnUpdate();

    public override void OnFocus(bool hasFocus) => m_fallbackDispatcher.OnFocus(hasFocus);

    public override void OnAfterSendStartEvents() => m_fallbackDispatcher.OnAfterSendStartEvents();
}
