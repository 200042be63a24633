/*
 * Adds an authored offset before anyone gets the value, then also sends the sum as a double.
 */
namespace Foundation;

public sealed class LongObserver : BaseObserver<long, LongVariable>
{
    [Authored] long m_offset;

    [Authored] public AuthoredEvent<double> OnModifiedF { get; } = new();

    protected override void PropagateValueToConsumers(long value)
    {
        value += m_offset;
        base.PropagateValueToConsumers(value);
        OnModifiedF.Invoke(value);
    }
}
