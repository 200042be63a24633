/*
 * Passes a switch on, inverted if authored so, and raises one event per state.
 */
namespace Foundation;

public sealed class BoolObserver : BaseObserver<bool, BoolVariable>
{
    [Authored] bool m_negate;

    [Authored] public AuthoredEvent<bool> OnTrue { get; } = new();

    [Authored] public AuthoredEvent<bool> OnFalse { get; } = new();

    protected override void PropagateValueToConsumers(bool value)
    {
        // XOR with true inverts, with false changes nothing.
        value ^= m_negate;
        base.PropagateValueToConsumers(value);
        (value ? OnTrue : OnFalse).Invoke(value);
    }
}
