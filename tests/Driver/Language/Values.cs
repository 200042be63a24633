using System.Globalization;

namespace Driver;

/// <summary>Parses a command's values: strings, numbers, enum names, durations such as 90m, and UTC times.</summary>
static class Values
{
    static readonly CultureInfo s_plain = CultureInfo.InvariantCulture;

    public static object Parse(string text, Type type)
    {
        if (type == typeof(string)) return text;
        if (type == typeof(int)) return int.TryParse(text, s_plain, out int whole) ? whole : throw Not("a whole number");
        if (type == typeof(float)) return TryParseNumber(text, out double number) ? (float)number : throw Not("a number");
        if (type == typeof(TimeSpan)) return ParseSpan(text) ?? throw Not("a span such as 45s, 90m, 12h or 3d");
        if (type == typeof(DateTimeOffset)) return ParseMoment(text) ?? throw Not("a moment such as 2027-01-04T10:00");
        if (!type.IsEnum) throw new NotSupportedException($"A command can't take a {type.Name}.");
        return Enum.TryParse(type, text, ignoreCase: true, out object? name)
            ? name
            : throw Not($"one of {string.Join(", ", Enum.GetNames(type))}");

        ScriptException Not(string expected) => new($"\"{text}\" is not {expected}.");
    }

    public static bool TryParseNumber(string text, out double number) =>
        double.TryParse(text, NumberStyles.Float, s_plain, out number) && double.IsFinite(number);

    static TimeSpan? ParseSpan(string text)
    {
        if (text.Length < 2 || !TryParseNumber(text[..^1], out double count) || count < 0) return null;
        return text[^1] switch
        {
            's' => TimeSpan.FromSeconds(count),
            'm' => TimeSpan.FromMinutes(count),
            'h' => TimeSpan.FromHours(count),
            'd' => TimeSpan.FromDays(count),
            _ => null,
        };
    }

    static DateTimeOffset? ParseMoment(string text) => DateTimeOffset.TryParseExact(
        text, ["yyyy-MM-dd", "yyyy-MM-ddTHH:mm", "yyyy-MM-ddTHH:mm:ss"], s_plain, DateTimeStyles.AssumeUniversal, out var moment)
        ? moment
        : null;
}
