using System.Globalization;
using System.Runtime.CompilerServices;
using System.Text.Json;

namespace DorvoBrumo.Backend.Save;

/// <summary>
/// Converts stored cloud-save values to the requested type. Nearly all of it is the text that <see cref="Config"/> has written,
/// and reading that allocates nothing; the server may also send numbers and booleans.
/// </summary>
static class SavedValues
{
    public static bool TryConvert<T>(object stored, out T? value)
    {
        value = default;
        if (stored is T same)
        {
            value = same;
            return true;
        }

        if (typeof(T) == typeof(int) && stored is long whole)
        {
            value = Unsafe.BitCast<int, T>(unchecked((int)whole));
            return true;
        }

        if (typeof(T).IsGenericType) return false;
        if (!typeof(T).IsEnum) return TypeConverter.TryConvert(ToText(stored), out value);
        if (Enum.TryParse(typeof(T), ToText(stored), ignoreCase: true, out object? member)) value = (T)member;
        return member != null;
    }

    /// <summary>The form in which <see cref="Config"/> keeps it.</summary>
    public static string ToText(object stored) => stored switch
    {
        string text => text,
        bool isOn => TypeConverter.Convert<bool, string>(isOn),
        IFormattable number => number.ToString(null, CultureInfo.InvariantCulture),
        _ => JsonSerializer.Serialize(stored),
    };
}
