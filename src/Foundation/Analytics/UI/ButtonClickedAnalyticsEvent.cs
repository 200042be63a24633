namespace Foundation;

public sealed class ButtonClickedAnalyticsEvent : AnalyticsEvent
{
    public ButtonClickedAnalyticsEvent(string buttonName) => AddParameter(new("button_name", buttonName));

    public override string event_name => "button_clicked";
}
