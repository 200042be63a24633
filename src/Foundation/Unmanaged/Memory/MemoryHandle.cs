namespace Foundation.Unmanaged;

/// <summary>Names one allocation of <see cref="UnmanagedMemory"/>, and notices when it is gone. The default names none.</summary>
public readonly record struct MemoryHandle(int Value, uint Version)
{
    public bool IsValid => UnmanagedMemory.IsValid(this);

    public override string ToString() => $"MH({Value}, {Version})";
}
