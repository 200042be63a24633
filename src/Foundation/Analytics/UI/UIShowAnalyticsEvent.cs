using System.Text.Json;

namespace Foundation;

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
