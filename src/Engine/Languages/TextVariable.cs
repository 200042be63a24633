using System.Globalization;
using System.Text;

namespace Engine.Languages;

/// <summary>A named value for the placeholders of a text.</summary>
public abstract class TextVariable
{
    /// <summary>Selects the singular form of a word.</summary>
    internal abstract bool IsOne { get; }

    internal abstract void AppendTo(StringBuilder text, string? format);
}

/// <summary>A named value of one type, which can be changed in place.</summary>
public sealed class TextVariable<T>(T value) : TextVariable
{
    public T Value { get; set; } = value;

    internal override bool IsOne => Value switch
    {
        int i => i == 1,
        long l => l == 1,
        bool b => b,
        _ => false,
    };

    internal override void AppendTo(StringBuilder text, string? format)
    {
        if (Value is IFormattable number) text.Append(number.ToString(format, CultureInfo.InvariantCulture));
        else text.Append(Value);
    }
}
