namespace Foundation;

public sealed class IntVariable : NumberVariable<int>
{
    public override void AddValueAsObject(object value)
    {
        if (value is not int) Log.Warning($"Int value obj is not int, actual type: {value.GetType().FullName}", this);
        base.AddValueAsObject(value);
    }

    /// <summary>Rounds, halves to the even neighbour.</summary>
    public void SetValue(float value) => Value = (int)MathF.Round(value);
}
