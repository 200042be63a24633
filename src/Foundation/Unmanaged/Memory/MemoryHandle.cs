namespace Foundation.Unmanaged;

/// <summary>
/// A handle to one allocation of <see cref="UnmanagedMemory"/>, which detects use after free. The default refers to none.
/// </summary>
public readonly record struct MemoryHandle(int Value, uint Version)
{
    public bool IsValid => UnmanagedMemory.IsValid(this);

    public override string ToString() => $"MH({Value}, {Version})";
}
