namespace Foundation.Accumulation;

/// <summary>One contribution to an <see cref="Accumulator{T}"/>. Setting it recomputes the total at once.</summary>
public sealed class AccumulativeValue<T>
{
    readonly Accumulator<T> m_accumulator;
    T m_value;

    internal AccumulativeValue(Accumulator<T> accumulator, T initialValue)
    {
        m_accumulator = accumulator;
        m_value = initialValue;
    }

    public T Value
    {
        get => m_value;
        set
        {
            m_value = value;
            m_accumulator.MarkDirty();
            m_accumulator.Evaluate();
        }
    }
}
