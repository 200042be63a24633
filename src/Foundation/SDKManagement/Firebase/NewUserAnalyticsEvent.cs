/*
 * Reports a new account together with the graphics hardware of the device. WriteParametersTo
 * writes the base event's parameters first and then adds its own to the same writer.
 */
using System.Text.Json;

namespace Foundation;

/// <summary>An account was made for a new player.</summary>
public sealed class NewUserAnalyticsEvent : AnalyticsEvent
{
    public override string event_name => "new_user";

    public override int AndroidDispatchChannel => 66;

    protected override void WriteParametersTo(Utf8JsonWriter writer)
    {
        base.WriteParametersTo(writer);
        // The collector determines the player's location itself.
        writer.WriteKeyValue("region", null);
        writer.WriteKeyValue("region_name", null);
        writer.WriteKeyValue("timezone", null);
        // The graphics values are read when the event is written, not when it is created.
        writer.WriteKeyValue("gpu_name", CommonAnalyticsValues.GPUName);
        writer.WriteKeyValue("gpu_vendor", CommonAnalyticsValues.GPUVendor);
        writer.WriteKeyValue("gpu_type", CommonAnalyticsValues.GPUType);
        writer.WriteKeyValue("gpu_version", CommonAnalyticsValues.GPUVersion);
        writer.WriteKeyValue("max_texture_size", CommonAnalyticsValues.MaxTextureSize);
    }
}
