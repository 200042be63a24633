using System.Text.Json;

namespace Foundation;

public sealed class AppOpenAnalyticsEvent(bool firstOpen = false) : RichAnalyticsEvent
{
    public override string event_name => "talven_app_open";

    public override bool HighPriority => true;

    public override int AndroidDispatchChannel => 129;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        AddParameter(new("is_first_session", firstOpen));
        base.WriteParametersTo(writer);
    }
}
