using System.Globalization;

namespace Core.Options;

/// <summary>One row of the options panel: a button, or a value that can be read and perhaps written.</summary>
/// <param name="Name">What scripts call it.</param>
public sealed record OptionRow(string Name, string Label)
{
    /// <summary>If empty, the category of the method that returns the row.</summary>
    public string Category { get; init; } = "";

    public int Sort { get; init; }

    /// <summary>Numbers that are written are kept between this and <see cref="Max"/>.</summary>
    public double Min { get; init; } = double.NegativeInfinity;

    public double Max { get; init; } = double.PositiveInfinity;

    public double Step { get; init; } = 1;

    /// <summary>Null for a button.</summary>
    public Type? Type { get; internal init; }

    public Action? Press { get; internal init; }

    internal Func<object?>? Getter { get; init; }

    internal Action<object?>? Setter { get; init; }

    public bool IsEditable => Setter != null;

    public static OptionRow Button(string name, string label, Action press) => new(name, label) { Press = press };

    public static OptionRow Value<T>(string name, string label, Func<T> get, Action<T>? set = null) =>
        new(name, label) { Type = typeof(T), Getter = () => get(), Setter = set == null ? null : value => set((T)value!) };

    /// <summary>A getter that throws shows its message.</summary>
    public string Read()
    {
        try { return Convert.ToString(Getter?.Invoke(), CultureInfo.InvariantCulture) ?? ""; }
        catch (Exception exception) { return $"{exception.GetType().Name}: {exception.Message}"; }
    }

    /// <summary>False if the row can't take that text.</summary>
    public bool TryWrite(string text)
    {
        if (Setter == null || Parse(text) is not { } value) return false;
        Setter(value);
        return true;
    }

    /// <summary>Moves a number by that many steps, or a choice by that many entries.</summary>
    public void Nudge(int steps)
    {
        if (Type!.IsEnum)
        {
            string[] names = Enum.GetNames(Type);
            TryWrite(names[(Array.IndexOf(names, Read()) + steps + names.Length) % names.Length]);
        }
        else if (double.TryParse(Read(), CultureInfo.InvariantCulture, out double number))
        {
            TryWrite((number + steps * Step).ToString(CultureInfo.InvariantCulture));
        }
    }

    object? Parse(string text)
    {
        if (Type == typeof(string)) return text;
        if (Type == typeof(bool)) return bool.TryParse(text, out bool flag) ? flag : null;
        if (Type!.IsEnum) return Enum.TryParse(Type, text, ignoreCase: true, out object? choice) ? choice : null;
        if (!double.TryParse(text, CultureInfo.InvariantCulture, out double number) || !double.IsFinite(number)) return null;
        try { return Convert.ChangeType(Math.Clamp(number, Min, Max), Type, CultureInfo.InvariantCulture); }
        catch (OverflowException) { return null; }
    }
}
