using System.Text.Json;
using System.Text.Json.Serialization;
using System.Text.Json.Serialization.Metadata;

namespace Foundation;

/// <summary>
/// The JSON of documents and saved states. Unknown members are ignored. An absent member keeps its default, and so does one that
/// is null although it isn't declared nullable.
/// </summary>
public static class LenientJson
{
    static readonly JsonSerializerOptions s_options = new()
    {
        IncludeFields = true,
        PropertyNameCaseInsensitive = true,
        AllowTrailingCommas = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        NumberHandling = JsonNumberHandling.AllowReadingFromString,
        TypeInfoResolver = new DefaultJsonTypeInfoResolver { Modifiers = { KeepDefaultsForNull } },
    };

    static readonly JsonSerializerOptions s_strictOptions =
        new(s_options) { UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow };

    /// <exception cref="JsonException">The text is no such record.</exception>
    public static T? Read<T>(string json) => JsonSerializer.Deserialize<T>(json, s_options);

    /// <summary>The path of the first member that the record doesn't have, such as a misspelt one; null if there is none.</summary>
    public static string? FindUnknown<T>(string json)
    {
        try
        {
            JsonSerializer.Deserialize<T>(json, s_strictOptions);
            return null;
        }
        catch (JsonException exception) { return exception.Path; }
    }

    public static string Write<T>(T value) => JsonSerializer.Serialize(value, s_options);

    /// <summary>For developers to read.</summary>
    public static string WriteIndented<T>(T value) =>
        JsonSerializer.Serialize(value, new JsonSerializerOptions(s_options) { WriteIndented = true });

    static void KeepDefaultsForNull(JsonTypeInfo type)
    {
        foreach (var member in type.Properties)
        {
            if (member.IsSetNullable || member.PropertyType.IsValueType || member.Set is not { } set) continue;
            member.Set = (owner, value) =>
            {
                if (value != null) set(owner, value);
            };
        }
    }
}
