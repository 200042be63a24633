using System.Text.Json;

namespace AppsFlyerSupport;

/// <summary>Base of the attribution events. In a meta write, each text parameter has its own name as its sample value.</summary>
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
