using System.Globalization;
using Engine.Maths;
using Engine.Objects;

namespace Foundation;

public sealed class FloatVariable : Variable<float>
{
    /// <inheritdoc cref="IntVariable.Min"/>
    [Authored] public float Min { get; set; }

    /// <inheritdoc cref="IntVariable.Min"/>
    [Authored] public float Max { get; set; }

    public static implicit operator float(FloatVariable variable) => variable.Value;

    public void Add(float amount) => Value += amount;

    public override void AddValueAsObject(object value) => Add(Convert.ToSingle(value, CultureInfo.InvariantCulture));

    public void Multiply(float factor) => Value *= factor;

    public void Negate() => Value = -Value;

    public void SetValue(float value) => Value = value;

    protected override bool ValueEquals(float other) => Mathx.Approximately(ValueNoDuplicateCheck, other);
}
