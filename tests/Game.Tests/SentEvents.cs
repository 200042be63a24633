using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Game.Tests;

/// <summary>What the game has reported to analytics.</summary>
static class SentEvents
{
    static readonly string[] s_commonParameters =
        ["vendor_id", "game_id", "sandbox", "current_level", "device_id", "app_set_id", "app_set_scope", "is_editor"];

    /// <summary>The events since the last call, each as its name and its own parameters: offer_shown {"trigger":"auto"}.</summary>
    public static string[] Take()
    {
        var held = (List<AnalyticsEvent>)typeof(TalvenAnalytics).GetField("s_heldEvents", BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        string[] events = [.. held.Select(Describe)];
        held.Clear();
        return events;
    }

    static string Describe(AnalyticsEvent evt)
    {
        using var stream = new MemoryStream();
        using (var writer = new Utf8JsonWriter(stream))
        {
            writer.WriteStartObject();
            evt.WriteTo(writer);
            writer.WriteEndObject();
        }

        var parameters = JsonDocument.Parse(stream.ToArray()).RootElement.GetProperty("parameters");
        var text = new StringBuilder(evt.event_name).Append(" {");
        foreach (var parameter in parameters.EnumerateObject())
        {
            if (s_commonParameters.Contains(parameter.Name)) continue;
            if (text[^1] != '{') text.Append(',');
            text.Append(parameter);
        }

        return text.Append('}').ToString();
    }
}
