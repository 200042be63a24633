namespace Foundation.Promises;

/// <summary>
/// Names one life of an entry in a <see cref="PromiseSource"/>. Entries are reused; the version moves on each time, so
/// that an old handle matches nothing.
/// </summary>
public readonly record struct PromiseHandle(int Id, int Version)
{
    /// <summary>False for the default value only; says nothing about whether the entry still lives.</summary>
    public bool IsValid => Version != 0;

    public override int GetHashCode() => (Id << 11) ^ Version;

    public override string ToString() => $"{{PromiseHandle {Id}-{Version}}}";
}
