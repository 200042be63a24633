namespace Foundation;

/// <summary>A variable has a new value.</summary>
public struct ChangeEvent<T>(int variableKey, T oldValue, T newValue) : IEvent
{
    public readonly int VariableKey = variableKey;
    public readonly T OldValue = oldValue;
    public readonly T NewValue = newValue;

    public bool IsConsumed { get; set; }
}
