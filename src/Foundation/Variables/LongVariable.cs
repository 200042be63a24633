using System.Globalization;
using Engine.Logging;
using Engine.Objects;

namespace Foundation;

public sealed class LongVariable : Variable<long>
{
    /// <inheritdoc cref="IntVariable.Min"/>
    [Authored] public long Min { get; set; }

    /// <inheritdoc cref="IntVariable.Min"/>
    [Authored] public long Max { get; set; }

    public void Add(long amount) => Value += amount;

    public override void AddValueAsObject(object value)
    {
        if (value is not (long or int)) EngineLog.Warning($"Long value obj is not long, actual type: {value.GetType().FullName}", this);
        Add(Convert.ToInt64(value, CultureInfo.InvariantCulture));
    }

    public void Multiply(int factor) => Value *= factor;

    public void Negate() => Value = -Value;
}
