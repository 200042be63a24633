/*
 * Adds an authored offset before anyone gets the value, then also sends the sum as a float.
 */
namespace Foundation;

public sealed class IntObserver : BaseObserver<int, IntVariable>
{
    [Authored] int m_offset;

    [Authored] public AuthoredEvent<float> OnModifiedF { get; } = new();

    protected override void PropagateValueToConsumers(int value)
    {
        value += m_offset;
        base.PropagateValueToConsumers(value);
        OnModifiedF.Invoke(value);
    }
}
