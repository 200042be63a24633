using System.Text.Json;

namespace Foundation;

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
