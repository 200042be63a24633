/*
 * Converts between JSON and loosely typed object values in both directions. Reading parses one
 * whole JSON value into an element, which ToPlain and ToMap turn into plain objects by calling
 * each other for nested values. Writing goes through WritePlain, which calls itself for the
 * contents of maps and lists and hands fractions to WriteFraction. The two sides are matched so
 * that a whole number returns as long and a fraction as double.
 */
using System.Collections;
using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace ZarederIdeve.Contracts.Communication;

/// <summary>
/// Values of any type, such as those of a cloud save, as JSON. They are read as plain ones: text, bool, long, double, and lists
/// and maps of these.
/// </summary>
public sealed class OpenValueJsonConverter : JsonConverter<object>
{
    /// <summary>
    /// Whole numbers that fit a long stay long; others become double: 5 gives 5L, while 5.0 and
    /// 9223372036854775808 give doubles. The cast to object matters, as without it the conditional
    /// would turn the long into a double too.
    /// </summary>
    public static object? ToPlain(JsonElement element) => element.ValueKind switch
    {
        JsonValueKind.String => element.GetString(),
        JsonValueKind.Number => element.TryGetInt64(out long whole) ? whole : (object)element.GetDouble(),
        JsonValueKind.True or JsonValueKind.False => element.GetBoolean(),
        JsonValueKind.Array => element.EnumerateArray().Select(ToPlain).ToList(),
        JsonValueKind.Object => ToMap(element),
        _ => null,
    };

    public static Dictionary<string, object?> ToMap(JsonElement element)
    {
        // Assigning by index lets the last of several equal names win: {"a":1,"a":2} gives 2,
        // where Add would throw. Names are case-sensitive.
        var map = new Dictionary<string, object?>();
        foreach (var property in element.EnumerateObject()) map[property.Name] = ToPlain(property.Value);
        return map;
    }

    public static void WritePlain(Utf8JsonWriter writer, object? value)
    {
        // The order of cases matters: a string is also an IEnumerable and would be written as a
        // list of characters, and a dictionary would be written as a list of pairs.
        switch (value)
        {
            case null:
                writer.WriteNullValue();
                break;
            case string text:
                writer.WriteStringValue(text);
                break;
            case float or double:
                WriteFraction(writer, Convert.ToDouble(value, CultureInfo.InvariantCulture));
                break;
            case IDictionary map:
                writer.WriteStartObject();
                foreach (DictionaryEntry entry in map)
                {
                    // JSON names are text, so a key of 5 is written as "5" and is read back as a
                    // string.
                    writer.WritePropertyName(Convert.ToString(entry.Key, CultureInfo.InvariantCulture) ?? "");
                    WritePlain(writer, entry.Value);
                }

                writer.WriteEndObject();
                break;
            case IEnumerable items:
                writer.WriteStartArray();
                foreach (object? item in items) WritePlain(writer, item);
                writer.WriteEndArray();
                break;
            default:
                // Reached by bool, integers, decimal, dates and other objects. It goes by the
                // runtime type and uses default options, since those given to Write aren't passed
                // on.
                JsonSerializer.Serialize(writer, value, value.GetType());
                break;
        }
    }

    public override object? Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) =>
        ToPlain(JsonElement.ParseValue(ref reader));

    public override void Write(Utf8JsonWriter writer, object value, JsonSerializerOptions options) => WritePlain(writer, value);

    /// <summary>
    /// Keeps the decimal point, or 2.0 would be read back as an integer. NaN and infinities are written as text.
    /// </summary>
    static void WriteFraction(Utf8JsonWriter writer, double number)
    {
        string text = number.ToString(CultureInfo.InvariantCulture);
        // The test for 'E' keeps 1E+20 as it is, since 1E+20.0 isn't valid JSON. Raw writing needs
        // the invariant culture above, as a decimal comma would break the number.
        if (!double.IsFinite(number)) writer.WriteStringValue(text);
        else writer.WriteRawValue(text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0");
    }
}
