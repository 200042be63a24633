namespace Foundation.Accumulation;

/// <summary>
/// Combines independent contributions into one value. Adding and removing only mark it dirty: it is recomputed when it is next
/// read, or when a contribution is set.
/// </summary>
public sealed class Accumulator<T>(Func<T, T, T> accumulate, Func<T> startValue)
{
    readonly List<AccumulativeValue<T>> m_dependentValues = [];
    T m_accumulatedValue = default!;
    bool m_isDirty;

    /// <summary>After every evaluation, also if the value is the same.</summary>
    public event Action<T>? OnAccumulatedValueChanged;

    /// <summary>The type's default until the first change.</summary>
    public T AccumulatedValue
    {
        get
        {
            Evaluate();
            return m_accumulatedValue;
        }
    }

    public AccumulativeValue<T> AddDependentValue(T initialValue)
    {
        var value = new AccumulativeValue<T>(this, initialValue);
        m_dependentValues.Add(value);
        MarkDirty();
        return value;
    }

    public void RemoveDependentValue(AccumulativeValue<T> value)
    {
        m_dependentValues.Remove(value);
        MarkDirty();
    }

    public void MarkDirty() => m_isDirty = true;

    /// <summary>Brings the value up to date, unless it is.</summary>
    public void Evaluate()
    {
        if (!m_isDirty) return;
        m_isDirty = false;
        m_accumulatedValue = startValue();
        for (int i = 0; i < m_dependentValues.Count; i++)
            m_accumulatedValue = accumulate(m_accumulatedValue, m_dependentValues[i].Value);
        Listeners.Notify(OnAccumulatedValueChanged, m_accumulatedValue);
    }
}
