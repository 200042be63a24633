using Engine.Maths;

namespace Foundation;

public sealed class FloatVariable : NumberVariable<float>
{
    public static implicit operator float(FloatVariable variable) => variable.Value;

    public void SetValue(float value) => Value = value;

    protected override bool ValueEquals(float other) => Mathx.Approximately(ValueNoDuplicateCheck, other);
}
