using System.Diagnostics.CodeAnalysis;
using System.Globalization;
using System.Text.Json;

namespace Foundation;

/// <summary>
/// Converts between values and their stored text, and between the types in which one value is asked for. The text forms
/// are those of all settings and saves; <c>TypeConverter.Converters.cs</c> lists them.
/// </summary>
public static partial class TypeConverter
{
    static readonly JsonSerializerOptions s_json = new() { IncludeFields = true };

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

    static class Generic<T>
    {
        public static readonly bool IsGeneric = typeof(T).IsGenericType;
    }
}
