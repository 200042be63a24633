namespace Core.Notifications;

/// <summary>The player came into the game by tapping a notification.</summary>
public sealed class NotificationOpenAnalyticsEvent : AnalyticsEvent
{
    readonly string m_notificationId;

    public NotificationOpenAnalyticsEvent(string notificationId, int rawId)
    {
        m_notificationId = notificationId;
        AddParameter(new("notification_id", notificationId));
        AddParameter(new("notification_raw_id", (long)rawId));
    }

    public override string event_name => "notification_open";

    public override bool HighPriority => true;

    public override void GetThirdPartyParams(List<KeyValuePair<string, string>> parameters) =>
        parameters.Add(new("notification_id", m_notificationId));
}
