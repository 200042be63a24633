namespace Foundation;

public sealed class BoolVariable : Variable<bool>
{
    public void Toggle() => Value = !Value;
}
