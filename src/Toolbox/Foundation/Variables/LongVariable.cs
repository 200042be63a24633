/*
 * Warns when an added object is neither long nor int, but still hands it on.
 */
namespace Foundation;

public sealed class LongVariable : NumberVariable<long>
{
    public override void AddValueAsObject(object value)
    {
        if (value is not (long or int)) Log.Warning($"Long value obj is not long, actual type: {value.GetType().FullName}", this);
        base.AddValueAsObject(value);
    }
}
