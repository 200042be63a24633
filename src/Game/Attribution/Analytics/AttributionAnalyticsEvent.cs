using System.Text.Json;

namespace AppsFlyerSupport;

/// <summary>Base of the reports on where an install came from. A meta write gets each text's name as its sample value.</summary>
public abstract class AttributionAnalyticsEvent : AnalyticsEvent
{
    public sealed override bool HighPriority => true;

    public sealed override void WriteTo(Utf8JsonWriter writer)
    {
        AddParameters();
        base.WriteTo(writer);
    }

    protected abstract void AddParameters();

    protected void AddText(string name, string? value) => AddParameter(new(name, MetaWrite ? name : value));
}
