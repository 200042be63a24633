namespace Foundation.Accumulation;

/// <summary>Combines what several contribute, without knowing of each other, into one value.</summary>
public sealed class Accumulator<T>(Func<T, T, T> accumulate, T startValue)
{
    readonly List<AccumulativeValue<T>> m_dependentValues = [];

    public event Action<T>? OnAccumulatedValueChanged;

    public T AccumulatedValue
    {
        get
        {
            var result = startValue;
            foreach (var value in m_dependentValues) result = accumulate(result, value.Value);
            return result;
        }
    }

    public AccumulativeValue<T> AddDependentValue(T initialValue)
    {
        var value = new AccumulativeValue<T>(this, initialValue);
        m_dependentValues.Add(value);
        Evaluate();
        return value;
    }

    public void RemoveDependentValue(AccumulativeValue<T> value)
    {
        if (m_dependentValues.Remove(value)) Evaluate();
    }

    internal void Evaluate() => OnAccumulatedValueChanged?.Invoke(AccumulatedValue);
}
