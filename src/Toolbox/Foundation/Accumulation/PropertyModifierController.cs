namespace Foundation.Accumulation;

/// <summary>
/// Lets several modifiers change one property at once, such as the size of a camera that zooms while it shakes. The property's
/// initial value is the base; modifiers are applied to it, in the order in which they were added.
/// </summary>
public sealed class PropertyModifierController<T>
{
    readonly Accumulator<T> m_accumulator;
    readonly AccumulativeValue<T> m_baseDependentValue;

    public PropertyModifierController(Func<T> getter, Action<T> setter, Func<T, T, T> accumulate, Func<T> startValue)
    {
        m_accumulator = new Accumulator<T>(accumulate, startValue);
        m_baseDependentValue = m_accumulator.AddDependentValue(getter());
        m_accumulator.OnAccumulatedValueChanged += setter;
    }

    public T Value => m_accumulator.AccumulatedValue;

    public T BaseValue
    {
        get => m_baseDependentValue.Value;
        set => m_baseDependentValue.Value = value;
    }

    public AccumulativeValue<T> AddModifier(T initialValue)
    {
        var modifier = m_accumulator.AddDependentValue(initialValue);
        m_accumulator.Evaluate();
        return modifier;
    }

    public void RemoveModifier(AccumulativeValue<T> modifier)
    {
        m_accumulator.RemoveDependentValue(modifier);
        m_accumulator.Evaluate();
    }
}
