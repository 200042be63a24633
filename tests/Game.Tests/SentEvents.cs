using System.Reflection;
using System.Text;
using System.Text.Json;

namespace Game.Tests;

/// <summary>What the game has reported to analytics.</summary>
static class SentEvents
{
    static readonly string[] s_commonParameters =
        ["vendor_id", "game_id", "sandbox", "current_level", "device_id", "app_set_id", "app_set_scope", "is_editor"];

    static readonly List<string> s_sent = [];

    public static void Listen()
    {
        s_sent.Clear();
        TalvenAnalytics.AddOnBeforeSendEventListener("test", static evt =>
        {
            if (IsOfGame(evt)) s_sent.Add(Describe(evt));
        });
    }

    /// <summary>
    /// The game's events since the last call, each as its name and its own parameters: offer_shown {"trigger":"auto"}.
    /// </summary>
    public static string[] Take()
    {
        // Analytics buffers events while it is starting.
        var held = (List<AnalyticsEvent>)typeof(TalvenAnalytics).GetField("s_heldEvents",
            BindingFlags.Static | BindingFlags.NonPublic)!.GetValue(null)!;
        string[] events = [.. s_sent, .. held.Where(IsOfGame).Select(Describe)];
        s_sent.Clear();
        held.Clear();
        return events;
    }

    /// <summary>The shop's free video is reported at the first start, beside whatever a test is about.</summary>
    static bool IsOfGame(AnalyticsEvent evt) => evt.GetType().Assembly != typeof(AnalyticsEvent).Assembly
        && !evt.Parameters.Any(static parameter => parameter is { key: "offer_type", string_value: "shop_ad_offer" });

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
