namespace Foundation.Unmanaged;

/// <summary>A truth value of one byte for native records. Unlike a <c>bool</c>, any byte but 0 is a proper true.</summary>
public readonly struct Bool1(byte value)
{
    public Bool1(bool value) : this((byte)(value ? 1 : 0)) { }

    bool IsTrue => value != 0;

    public static implicit operator bool(Bool1 flag) => flag.IsTrue;

    public static implicit operator Bool1(bool value) => new(value);
}
