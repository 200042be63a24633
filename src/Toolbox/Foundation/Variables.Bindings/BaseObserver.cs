/*
 * Listens to its variable only while enabled. The current value and later changes all go through
 * PropagateValueToConsumers, which derived classes override to alter the value or raise further
 * events.
 */
namespace Foundation;

/// <summary>Observes a variable and passes its value to authored calls and components.</summary>
public abstract class BaseObserver<T, TVariable> : Component, IEventHandler<ChangeEvent<T>> where TVariable : Variable<T>
{
    [Authored] TVariable? m_variable;

    /// <summary>Hand on the current value, too, and not only changes.</summary>
    [Authored] bool m_notifyOnEnable = true;

    /// <summary>Each must be an <see cref="IConsumer{T}"/>.</summary>
    [Authored] List<Component> m_consumers = [];

    [Authored] public AuthoredEvent<T> OnModified { get; } = new();

    public TVariable? Variable
    {
        get => m_variable;
        set
        {
            // Unsubscribes before the field is replaced, as the old variable can't be reached
            // afterwards.
            if (m_variable != null) m_variable.RemoveValueChangedListener(this);
            m_variable = value;
            if (value == null) return;
            if (IsActiveAndEnabled) value.AddValueChangedListener(this);
            // Runs even while disabled and whatever m_notifyOnEnable says, so consumers show the
            // new variable at once.
            PropagateValueToConsumers(value.Value!);
        }
    }

    public override void OnEnable()
    {
        if (m_variable == null) return;
        if (m_notifyOnEnable) PropagateValueToConsumers(m_variable.Value!);
        m_variable.AddValueChangedListener(this);
    }

    public override void OnDisable()
    {
        if (m_variable != null) m_variable.RemoveValueChangedListener(this);
    }

    public void OnEventReceived(ref ChangeEvent<T> evt) => PropagateValueToConsumers(evt.NewValue);

    protected virtual void PropagateValueToConsumers(T value)
    {
        OnModified.Invoke(value);
        // The cast throws for a component of another kind, and the consumers after it then miss
        // the value.
        foreach (var consumer in m_consumers) ((IConsumer<T>)consumer).Consume(value);
    }
}
