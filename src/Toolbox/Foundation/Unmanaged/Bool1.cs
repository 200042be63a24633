namespace Foundation.Unmanaged;

/// <summary>A one-byte boolean for native structs. Unlike with <c>bool</c>, every non-zero byte equals true.</summary>
public readonly struct Bool1(byte value)
{
    public Bool1(bool value) : this((byte)(value ? 1 : 0)) { }

    bool IsTrue => value != 0;

    public static implicit operator bool(Bool1 flag) => flag.IsTrue;

    public static implicit operator Bool1(bool value) => new(value);
}
