using System.Text.Json;

namespace Foundation;

/// <summary>The game was opened for the first time on this machine.</summary>
public sealed class TalvenFirstOpenAnalyticsEvent : RichAnalyticsEvent
{
    public override string event_name => "talven_first_open";

    public override bool HighPriority => true;

    public override int AndroidDispatchChannel => 128;

    public override void WriteTo(Utf8JsonWriter writer)
    {
        AddParameter(new("is_first_open", 1));
        base.WriteTo(writer);
    }
}
