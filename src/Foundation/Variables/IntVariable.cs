using System.Globalization;
using Engine.Logging;
using Engine.Objects;

namespace Foundation;

public sealed class IntVariable : Variable<int>
{
    /// <summary>The range of a slider that shows the variable; writes are free.</summary>
    [Authored] public int Min { get; set; }

    /// <inheritdoc cref="Min"/>
    [Authored] public int Max { get; set; }

    public void Add(int amount) => Value += amount;

    public override void AddValueAsObject(object value)
    {
        if (value is not int) EngineLog.Warning($"Int value obj is not int, actual type: {value.GetType().FullName}", this);
        Add(Convert.ToInt32(value, CultureInfo.InvariantCulture));
    }

    public void Multiply(int factor) => Value *= factor;

    public void Negate() => Value = -Value;

    /// <summary>Rounds, halves to the even neighbour.</summary>
    public void SetValue(float value) => Value = (int)MathF.Round(value);
}
