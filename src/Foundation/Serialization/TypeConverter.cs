using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Numerics;
using System.Text.Json;

namespace Foundation;

/// <summary>
/// Converts between values and their stored text, and between the types in which one value is asked for. The text forms
/// are those of all settings and saves, and must not change.
/// </summary>
public static class TypeConverter
{
    static readonly JsonSerializerOptions s_json = new() { IncludeFields = true };
    static readonly CultureInfo s_culture = CultureInfo.InvariantCulture;

    /// <summary>For callers that know the types only at run time. A text that can't be read gives the target's zero.</summary>
    static readonly Dictionary<TypePair, Func<object, object?>> s_converters = [];

    static TypeConverter()
    {
        AddTexts();
        AddNumbers();
        AddVectors();
    }

    /// <summary>A converter for one exact pair of types; false when the value has no form in the other type.</summary>
    delegate bool ParseDelegate<TSrc, TDst>(TSrc value, [MaybeNullWhen(false)] out TDst result);

    /// <exception cref="InvalidOperationException">The value doesn't convert.</exception>
    public static TDst Convert<TSrc, TDst>(TSrc value)
    {
        if (TryConvert<TSrc, TDst>(value, out var result)) return result;
        throw new InvalidOperationException(
            $"Conversion from {typeof(TSrc).FullName} to {typeof(TDst).FullName} failed for value {value?.ToString() ?? "null"}");
    }

    /// <summary>Converts directly, else through text, else as JSON. Lists, maps and other generic types are refused.</summary>
    public static bool TryConvert<TSrc, TDst>(TSrc value, [MaybeNullWhen(false)] out TDst result)
    {
        if (Generic<TSrc>.IsGeneric)
            throw new InvalidOperationException(
                $"Cannot convert from generic type {typeof(TSrc).FullName}. Please use a specific type.");
        if (Generic<TDst>.IsGeneric)
            throw new InvalidOperationException(
                $"Cannot convert to generic type {typeof(TDst).FullName}. Please use a specific type.");

        result = default;
        if (value == null) return false;
        try
        {
            if (Converter<TSrc, TDst>.Instance is { } converter) return converter(value, out result);
            if (typeof(TSrc).IsEnum || typeof(TDst).IsEnum)
            {
                Log.Exception(new NotSupportedException("Enum conversion not implemented"));
                return false;
            }
            if (typeof(TSrc) == typeof(string)) return TryReadJson((string)(object)value, out result);
            if (typeof(TDst) == typeof(string))
            {
                result = (TDst)(object)JsonSerializer.Serialize(value, s_json);
                return true;
            }
            return TryConvert<TSrc, string>(value, out string? text) && TryConvert(text, out result);
        }
        catch (Exception exception)
        {
            Log.Exception(new InvalidOperationException(
                $"Conversion from {typeof(TSrc).FullName} to {typeof(TDst).FullName} failed.", exception));
            result = default;
            return false;
        }
    }

    /// <summary>Null, after a line in the log, when the value doesn't convert.</summary>
    public static object? Convert(object value, Type dstType) => Convert(value, value.GetType(), dstType);

    /// <inheritdoc cref="Convert(object, Type)"/>
    public static object? Convert<TSrc>(TSrc value, Type dstType) => Convert(value, typeof(TSrc), dstType);

    /// <inheritdoc cref="Convert(object, Type)"/>
    public static object? Convert(object? value, Type srcType, Type dstType)
    {
        if (value == null || srcType == dstType) return value;
        Exception cause;
        try
        {
            // Here a number keeps its own text, not the cut decimals of the stored form.
            if (dstType == typeof(string) && value is int or long or float or double or decimal)
                return ((IFormattable)value).ToString(null, CultureInfo.InvariantCulture);
            if (s_converters.TryGetValue(new TypePair(value.GetType(), dstType), out var converter)) return converter(value);
            cause = new InvalidOperationException(
                $"Conversion from {srcType.FullName} to {dstType.FullName} failed. Cannot convert with non generic converter.");
        }
        catch (Exception exception)
        {
            cause = exception;
        }
        Log.Exception(new InvalidOperationException(
            $"Conversion from {srcType.FullName} to {dstType.FullName} failed. Cannot build generic converter.", cause));
        return null;
    }

    /// <summary>Adds a pair of types, or replaces the converter that it has. Meant for the start of the program.</summary>
    public static void RegisterConverter<TSrc, TDst>(Func<TSrc, TDst> converter) => Add(converter);

    public static void RemoveConverter<TSrc, TDst>()
    {
        Converter<TSrc, TDst>.Instance = null;
        s_converters.Remove(new TypePair(typeof(TSrc), typeof(TDst)));
    }

    public static bool IsTrue(string? text) => text is "1" or "true" or "TRUE";

    public static bool IsFalse(string? text) => text is "0" or "false" or "FALSE";

    static bool TryReadJson<TDst>(string text, [MaybeNullWhen(false)] out TDst result)
    {
        try
        {
            result = JsonSerializer.Deserialize<TDst>(text, s_json)!;
            return true;
        }
        catch (JsonException)
        {
            result = default;
            return false;
        }
    }

    static void AddTexts()
    {
        Add((string value) => value);

        Add((bool value) => value ? "1" : "0");
        Add<string, bool>(ParseBool);
        Add((int value) => StrUtil.ToStringFast(value));
        Add<string, int>(ParseInt);
        Add((long value) => StrUtil.ToStringFast(value));
        Add<string, long>(ParseLong);
        Add((float value) => StrUtil.ToStringFast(value));
        Add<string, float>(ParseFloat);
        Add((double value) => StrUtil.ToStringFast(value));
        Add<string, double>(ParseDouble);

        Add((TimeSpan value) => StrUtil.ToStringFast((long)value.TotalMilliseconds));
        Add<string, TimeSpan>(ParseTimeSpan);
        Add((DateTime value) => value.ToString("o", s_culture));
        Add((string text, out DateTime value) => DateTime.TryParse(text, s_culture, DateTimeStyles.RoundtripKind, out value));
    }

    static void AddNumbers()
    {
        Add((bool value) => value);
        Add((bool value) => value ? 1 : 0);
        Add((bool value) => value ? 1L : 0L);
        Add((bool value) => value ? 1f : 0f);
        Add((bool value) => value ? 1d : 0d);

        Add((int value) => value);
        Add((int value) => value > 0);
        Add((int value) => (long)value);
        Add((int value) => (float)value);
        Add((int value) => (double)value);

        Add((long value) => value != 0);
        Add((long value) => (int)value);
        Add((long value) => (float)value);
        Add((long value) => (double)value);

        Add((float value) => value);
        Add((float value) => value != 0);
        Add((float value) => (int)value);
        Add((float value) => (long)value);
        Add((float value) => (double)value);

        Add((double value) => value != 0);
        Add((double value) => (int)value);
        Add((double value) => (long)value);
        Add((double value) => (float)value);
    }

    static void AddVectors()
    {
        Add((Vector2 value) => Join(value.X, value.Y));
        Add((Vector3 value) => Join(value.X, value.Y, value.Z));
        Add((Vector4 value) => Join(value.X, value.Y, value.Z, value.W));
        Add((string text, out Vector2 value) =>
        {
            Span<float> parts = stackalloc float[2];
            bool isRead = Split(text, parts);
            value = isRead ? new Vector2(parts) : default;
            return isRead;
        });
        Add((string text, out Vector3 value) =>
        {
            Span<float> parts = stackalloc float[3];
            bool isRead = Split(text, parts);
            value = isRead ? new Vector3(parts) : default;
            return isRead;
        });
        Add((string text, out Vector4 value) =>
        {
            Span<float> parts = stackalloc float[4];
            bool isRead = Split(text, parts);
            value = isRead ? new Vector4(parts) : default;
            return isRead;
        });
    }

    static void Add<TSrc, TDst>(Func<TSrc, TDst> convert) =>
        Add((TSrc value, [MaybeNullWhen(false)] out TDst result) =>
        {
            result = convert(value);
            return true;
        });

    static void Add<TSrc, TDst>(ParseDelegate<TSrc, TDst> parse)
    {
        Converter<TSrc, TDst>.Instance = parse;
        s_converters[new TypePair(typeof(TSrc), typeof(TDst))] = value =>
        {
            parse((TSrc)value, out var result);
            return result;
        };
    }

    static bool ParseBool(string text, out bool value)
    {
        value = IsTrue(text);
        if (value || IsFalse(text)) return true;
        bool isRead = int.TryParse(text, NumberStyles.Integer, s_culture, out int number);
        value = number != 0;
        return isRead;
    }

    static bool ParseInt(string text, out int value)
    {
        if (int.TryParse(text, NumberStyles.Integer, s_culture, out value)) return true;
        bool isRead = ParseDouble(text, out double number);
        value = (int)number;
        return isRead;
    }

    static bool ParseLong(string text, out long value)
    {
        if (long.TryParse(text, NumberStyles.Integer, s_culture, out value)) return true;
        bool isRead = ParseDouble(text, out double number);
        value = (long)number;
        return isRead;
    }

    static bool ParseFloat(string text, out float value) => float.TryParse(text, NumberStyles.Float, s_culture, out value);

    static bool ParseDouble(string text, out double value) => double.TryParse(text, NumberStyles.Float, s_culture, out value);

    static bool ParseTimeSpan(string text, out TimeSpan value)
    {
        bool isRead = long.TryParse(text, NumberStyles.Integer, s_culture, out long milliseconds);
        value = TimeSpan.FromMilliseconds(milliseconds);
        return isRead;
    }

    static string Join(params ReadOnlySpan<float> parts)
    {
        var text = StringBuilderPool.Get();
        foreach (float part in parts)
        {
            if (text.Length > 0) text.Append(';');
            text.Append(StrUtil.ToStringFast(part));
        }
        return StringBuilderPool.GetStringAndRelease(text);
    }

    static bool Split(string text, Span<float> parts)
    {
        int count = 0;
        foreach (var range in text.AsSpan().Split(';'))
        {
            if (count == parts.Length || !float.TryParse(text.AsSpan(range), NumberStyles.Float, s_culture, out parts[count]))
                return false;
            count++;
        }
        return count == parts.Length;
    }

    static class Generic<T>
    {
        public static readonly bool IsGeneric = typeof(T).IsGenericType;
    }

    /// <summary>Holds the converter of one pair, so that a typed call finds it without a lookup and boxes nothing.</summary>
    static class Converter<TSrc, TDst>
    {
        public static ParseDelegate<TSrc, TDst>? Instance;
    }
}

readonly record struct TypePair(Type SourceType, Type TargetType);
