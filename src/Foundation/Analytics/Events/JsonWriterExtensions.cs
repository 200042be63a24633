using System.Text.Json;

namespace Foundation;

/// <summary>Writes analytics values as JSON: missing values get a marker, and numbers are always valid JSON numbers.</summary>
public static class JsonWriterExtensions
{
    /// <summary>What was deferred is looked up now.</summary>
    public static void WriteKeyValue(this Utf8JsonWriter writer, string key, string? value) =>
        writer.WriteString(key, CommonAnalyticsValues.Resolve(value ?? TalvenAnalytics.NULL_STR));

    public static void WriteKeyValue(this Utf8JsonWriter writer, string key, long value) => writer.WriteNumber(key, value);

    /// <summary>JSON has neither infinity nor NaN; both are written as 0.</summary>
    public static void WriteKeyValue(this Utf8JsonWriter writer, string key, double value) =>
        writer.WriteNumber(key, double.IsFinite(value) ? value : 0);

    public static void WriteParameters(this Utf8JsonWriter writer, List<EventParameter> parameters)
    {
        foreach (var parameter in parameters) parameter.WriteTo(writer);
    }

    public static void WriteStringCollection(this Utf8JsonWriter writer, string name, IEnumerable<string?> texts)
    {
        writer.WriteStartArray(name);
        foreach (string? text in texts) writer.WriteStringValue(text ?? TalvenAnalytics.NULL_STR);
        writer.WriteEndArray();
    }
}
