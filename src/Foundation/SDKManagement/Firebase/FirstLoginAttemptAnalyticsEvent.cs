namespace Foundation;

/// <summary>The device has no account yet.</summary>
public sealed class FirstLoginAttemptAnalyticsEvent : AnalyticsEvent
{
    public override string event_name => "first_login";

    public override int AndroidDispatchChannel => 65;
}
