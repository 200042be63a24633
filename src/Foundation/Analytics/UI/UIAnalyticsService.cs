using Engine.Logging;
using Foundation.UIStates;

namespace Foundation;

/// <summary>Reports when a screen is entered and left, for the UI states that opt in.</summary>
public sealed class UIAnalyticsService : Service<UIAnalyticsService>
{
    readonly List<IUIAnalyticsEventDataCustomizer> m_eventDataCustomizers = [];

    public void RegisterEventDataCustomizer(IUIAnalyticsEventDataCustomizer customizer)
    {
        if (!m_eventDataCustomizers.Contains(customizer)) m_eventDataCustomizers.Add(customizer);
    }

    public void UnregisterEventDataCustomizer(IUIAnalyticsEventDataCustomizer customizer) =>
        m_eventDataCustomizers.Remove(customizer);

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        UIStateManager.Instance.StateAdded += OnStateAdded;
        UIStateManager.Instance.StateRemoved += OnStateRemoved;
    }

    void OnStateAdded(UIState state)
    {
        if (!state.SendAnalytics) return;
        var evt = new UIShowAnalyticsEvent(state.AnalyticsName);
        Customize(customizer => customizer.Customize(ref evt));
        TalvenAnalytics.SendEvent(evt);
    }

    void OnStateRemoved(UIState state)
    {
        if (!state.SendAnalytics) return;
        var evt = new UIHideAnalyticsEvent(state.AnalyticsName);
        Customize(customizer => customizer.Customize(ref evt));
        TalvenAnalytics.SendEvent(evt);
    }

    void Customize(Action<IUIAnalyticsEventDataCustomizer> customize)
    {
        foreach (var customizer in m_eventDataCustomizers)
        {
            try { customize(customizer); }
            catch (Exception exception) { EngineLog.CallbackFailed(customizer, nameof(customizer.Customize), exception); }
        }
    }
}
