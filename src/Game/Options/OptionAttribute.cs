using System.Runtime.CompilerServices;

namespace Core.Options;

/// <summary>
/// Makes a member of a <see cref="DebugOptions"/> a row of the options panel: a property is a value, a method a button, and a method
/// that returns <see cref="OptionRow"/>s adds those rows. Rows of equal <see cref="Sort"/> keep the order of their file.
/// </summary>
/// <param name="label">The member's name if left out.</param>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Method)]
public sealed class OptionAttribute(string category, string? label = null, [CallerLineNumber] int line = 0) : Attribute
{
    public string Category => category;

    public string? Label => label;

    public int Line => line;

    public int Sort { get; set; }

    public double Min { get; set; } = double.NegativeInfinity;

    public double Max { get; set; } = double.PositiveInfinity;

    public double Step { get; set; } = 1;
}
