using System.Globalization;
using Engine.Content;

namespace Foundation.FlexLayouts;

/// <summary>A length in units, or a percentage of the parent. Written as "20" or "50%".</summary>
public readonly record struct Length(float Value, LengthType Type = LengthType.Pixels) : ITextValue<Length>
{
    public static string Expected => "a length such as 20 or 50%";

    public static implicit operator Length(float pixels) => new(pixels);

    public static bool TryRead(string text, out Length length)
    {
        bool isShare = text.EndsWith('%');
        var number = isShare ? text.AsSpan()[..^1] : text;
        bool isNumber = float.TryParse(number, NumberStyles.Float, CultureInfo.InvariantCulture, out float value);
        length = new Length(value, isShare ? LengthType.Percent : LengthType.Pixels);
        return isNumber;
    }

    /// <summary>A length of the first one's type.</summary>
    public static Length Lerp(Length a, Length b, float t) => a with { Value = a.Value + (b.Value - a.Value) * t };

    public float GetValue(float containerSize) => Type == LengthType.Percent ? Value * containerSize / 100 : Value;
}
