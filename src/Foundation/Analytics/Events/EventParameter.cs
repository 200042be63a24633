using System.Globalization;
using System.Text.Json;

namespace Foundation;

/// <summary>One named value of an analytics event: a text, a number, or a JSON null. Two are equal when their keys are.</summary>
public readonly struct EventParameter : IEquatable<EventParameter>
{
    public readonly string key;
    public readonly string? string_value;
    public readonly long? int_value;
    public readonly double? float_value;

    /// <summary>A missing text is written as the marker for it; see <see cref="NullableString"/> for a JSON null.</summary>
    public EventParameter(string key, string? value) : this(key) => string_value = value ?? TalvenAnalytics.NULL_STR;

    public EventParameter(string key, long value) : this(key) => int_value = value;

    public EventParameter(string key, double value) : this(key) => float_value = value;

    /// <summary>Written as 1 or 0.</summary>
    public EventParameter(string key, bool value) : this(key) => int_value = value ? 1 : 0;

    EventParameter(string key) => this.key = key;

    EventParameter(string key, string text, long whole, double number) =>
        (this.key, string_value, int_value, float_value) = (key, text, whole, number);

    /// <summary>A parameter that holds the "missing" marker of every type.</summary>
    public static EventParameter Default { get; } =
        new(TalvenAnalytics.NULL_STR, TalvenAnalytics.NULL_STR, TalvenAnalytics.NULL_INT, TalvenAnalytics.NULL_FLOAT);

    public bool is_null => string_value == null && int_value == null && float_value == null;

    public string ValueAsString =>
        string_value
        ?? int_value?.ToString(CultureInfo.InvariantCulture)
        ?? float_value?.ToString(CultureInfo.InvariantCulture)
        ?? TalvenAnalytics.NULL_STR;

    public static EventParameter Null(string key) => new(key);

    public static EventParameter NullableString(string key, string? value) => value != null ? new(key, value) : Null(key);

    public static EventParameter NullableInt(string key, long? value) => value is { } number ? new(key, number) : Null(key);

    public static EventParameter NullableBool(string key, bool? value) =>
        value is { } flag ? new EventParameter(key, flag) : Null(key);

    public void WriteTo(Utf8JsonWriter writer)
    {
        if (is_null) writer.WriteNull(key);
        if (string_value != null) writer.WriteKeyValue(key, string_value);
        if (int_value is { } whole) writer.WriteKeyValue(key, whole);
        if (float_value is { } number) writer.WriteKeyValue(key, number);
    }

    public bool Equals(EventParameter other) => key == other.key;

    public override bool Equals(object? obj) => obj is EventParameter other && Equals(other);

    public override int GetHashCode() => key?.GetHashCode(StringComparison.Ordinal) ?? 0;

    public override string ToString() => $"{key}: {(is_null ? "null" : ValueAsString)}";
}
