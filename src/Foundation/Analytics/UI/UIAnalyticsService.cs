using System.Text.Json;
using Engine.Logging;

namespace Foundation;

/// <summary>Reports when a screen is entered and left.</summary>
public sealed class UIAnalyticsService : Service<UIAnalyticsService>
{
    readonly List<IUIAnalyticsEventDataCustomizer> m_eventDataCustomizers = [];

    public void RegisterEventDataCustomizer(IUIAnalyticsEventDataCustomizer customizer)
    {
        if (!m_eventDataCustomizers.Contains(customizer)) m_eventDataCustomizers.Add(customizer);
    }

    public void UnregisterEventDataCustomizer(IUIAnalyticsEventDataCustomizer customizer) =>
        m_eventDataCustomizers.Remove(customizer);

    public void ReportShown(string uiName)
    {
        var evt = new UIShowAnalyticsEvent(uiName);
        Customize(customizer => customizer.Customize(ref evt));
        TalvenAnalytics.SendEvent(evt);
    }

    public void ReportHidden(string uiName)
    {
        var evt = new UIHideAnalyticsEvent(uiName);
        Customize(customizer => customizer.Customize(ref evt));
        TalvenAnalytics.SendEvent(evt);
    }

    void Customize(Action<IUIAnalyticsEventDataCustomizer> customize)
    {
        foreach (var customizer in m_eventDataCustomizers)
        {
            try { customize(customizer); }
            catch (Exception exception)
            {
                Log.Exception(new CallbackException($"Exception in {customizer.GetType().Name}.Customize()", exception));
            }
        }
    }
}

/// <summary>Lets a feature add data to the events for opening and closing its screens, or replace those events.</summary>
public interface IUIAnalyticsEventDataCustomizer
{
    void Customize(ref UIShowAnalyticsEvent evt);

    void Customize(ref UIHideAnalyticsEvent evt);
}

public sealed class UIHideAnalyticsEvent(string uiName) : AnalyticsEvent
{
    public override string event_name => "ui_hide";

    public string ui_name { get; set; } = uiName;

    public override void WriteTo(Utf8JsonWriter writer)
    {
        AddParameter(new("ui_name", ui_name));
        base.WriteTo(writer);
    }
}

public sealed class UIShowAnalyticsEvent(string uiName) : AnalyticsEvent
{
    public override string event_name => "ui_show";

    public string ui_name { get; set; } = uiName;

    /// <summary>What made the player come here.</summary>
    public string? trigger { get; set; }

    public override void WriteTo(Utf8JsonWriter writer)
    {
        AddParameter(new("ui_name", ui_name));
        AddParameter(new("trigger", trigger));
        base.WriteTo(writer);
    }
}
