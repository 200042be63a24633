namespace Foundation;

/// <summary>The game was installed again by a player who is known.</summary>
public sealed class AppResetAnalyticsEvent : AnalyticsEvent
{
    public override string event_name => "app_reset";

    public override int AndroidDispatchChannel => 66;
}
