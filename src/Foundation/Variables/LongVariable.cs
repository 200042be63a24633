using System.Globalization;
using Engine.Objects;

namespace Foundation;

public sealed class LongVariable : Variable<long>
{
    /// <inheritdoc cref="IntVariable.Min"/>
    [Authored] public long Min { get; set; }

    /// <inheritdoc cref="IntVariable.Min"/>
    [Authored] public long Max { get; set; }

    public void Add(long amount) => Value += amount;

    public override void AddValueAsObject(object value) => Add(Convert.ToInt64(value, CultureInfo.InvariantCulture));

    public void Multiply(int factor) => Value *= factor;

    public void Negate() => Value = -Value;
}
