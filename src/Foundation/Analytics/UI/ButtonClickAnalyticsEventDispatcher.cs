using Engine.Objects;
using Engine.UI.Widgets;

namespace Foundation;

/// <summary>Reports the clicks on a button: the one given, or that of its own object.</summary>
public sealed class ButtonClickAnalyticsEventDispatcher : Component
{
    [Authored] Button? m_button;

    /// <summary>The name of the button's object unless authored.</summary>
    [Authored] string? m_buttonName;

    public override void OnCreate()
    {
        if (m_button == null) m_button = Owner.Get<Button>();
        if (m_button != null) m_button.Clicked.Add(OnButtonClicked);
    }

    public override void OnDestroy()
    {
        if (m_button != null) m_button.Clicked.Remove(OnButtonClicked);
    }

    public void OnButtonClicked() => TalvenAnalytics.SendEvent(new ButtonClickedAnalyticsEvent(m_buttonName ?? Owner.Name));
}

public sealed class ButtonClickedAnalyticsEvent : AnalyticsEvent
{
    public ButtonClickedAnalyticsEvent(string buttonName) => AddParameter(new("button_name", buttonName));

    public override string event_name => "button_clicked";
}
