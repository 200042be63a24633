using System.Globalization;
using System.Numerics;
using Engine.Objects;

namespace Foundation;

/// <summary>Base of numeric variables.</summary>
public abstract class NumberVariable<T> : Variable<T> where T : struct, INumber<T>
{
    /// <summary>The range of a slider that shows the variable; writes aren't clamped.</summary>
    [Authored] public T Min { get; set; }

    /// <inheritdoc cref="Min"/>
    [Authored] public T Max { get; set; }

    public void Add(T amount) => Value += amount;

    public override void AddValueAsObject(object value) =>
        Add((T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture));

    public void Multiply(T factor) => Value *= factor;

    public void Negate() => Value = -Value;
}
